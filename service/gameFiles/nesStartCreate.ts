import { pngCreate } from '../pictures/pngCreate'
import { MEMORY, type Picture } from '../webCores/Machine'
import { nesMachine } from '../webCores/machines/nes'
import { fingerprintOf, stateBytesPack } from '../webCores/stateBytes'

/** After this many frames, a game of the demo library has drawn its screen. */
const FRAMES_TO_PLAY = 8
/** After this many frames, the screen shows what was written into the memory. */
const FRAMES_TO_SHOW = 3

/** The state of a game that has just begun, as the NES core saves it, and its picture. */
export function nesStartCreate(coreName: string, game: Buffer, memory: Record<number, number>) {
  const bytes = new Uint8Array(game)
  const machine = nesMachine({
    coreTitle: coreName,
    systems: [],
    binary: new Uint8Array(),
    memoryTake: (length) => new Uint8Array(length),
    onSound() {},
  })
  machine.gameLoad({ name: 'game.nes', bytes, save: null, discs: [] })
  let picture: Picture | null = null
  const framesRun = (count: number) => {
    for (let frame = 0; frame < count; frame++) picture = machine.frame([], null)
  }
  framesRun(FRAMES_TO_PLAY)
  for (const [address, value] of Object.entries(memory)) machine.memoryGet!(MEMORY.SYSTEM)![Number(address)] = value
  framesRun(FRAMES_TO_SHOW)
  return {
    state: Buffer.from(
      stateBytesPack({ core: coreName, game: fingerprintOf(bytes), judged: null, machine: machine.stateSave() }),
    ),
    picture: pngCreate(picture!),
  }
}
