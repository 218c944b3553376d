// Stands in for every console that we have no core for: it says what it is and shows which buttons reach it.
import { FIGURE_TILE, tileOf, tilesDraw } from '../../gameFiles/screenTiles'
import type { ButtonName, Buttons, Machine, MachineInput } from '../Machine'
import { MEMORY } from '../Machine'
import { stateBytesPack, stateBytesUnpack } from '../stateBytes'

const [WIDTH, HEIGHT, SAVE_LENGTH, MEMORY_LENGTH, SAMPLE_RATE] = [320, 240, 8192, 128 * 1024, 48_000]
const [INK, PALE, AMBER, GROUND] = [0xffffffff, 0xff8c7a68, 0xff0b9ef5, 0xff221b17]
const BARS = [0xffe8e8e8, 0xff24c6e6, 0xffd4c02e, 0xff3fb950, 0xffc04fd0, 0xff3a4bd9, 0xffc8543a]
const BUTTONS: ButtonName[] = ['up', 'down', 'left', 'right', 'a', 'b', 'x', 'y', 'l', 'r', 'select', 'start']

export const testCardMachine =
  (coreTitle: string) =>
  ({ memoryTake, onSound }: MachineInput): Machine => {
    const [memory, save] = [memoryTake(MEMORY_LENGTH), memoryTake(SAVE_LENGTH)]
    const pixels = new Uint32Array(WIDTH * HEIGHT)
    const tiles = tilesDraw()
    let [fileName, disc, x, y, tone, phase, wasA] = ['', 1, 152, 150, 0, 0, false]

    const tileDraw = (tile: number, left: number, top: number, colours: (number | null)[]) => {
      for (const [at, colour] of tiles[tile]!.entries()) {
        const ink = colours[colour]
        const [px, py] = [left + (at & 7), top + (at >> 3)]
        if (ink && px >= 0 && px < WIDTH && py >= 0 && py < HEIGHT) pixels[py * WIDTH + px] = ink
      }
    }
    const write = (text: string, top: number, colour = INK) => {
      const shown = text
        .toUpperCase()
        .replace(/[^ -_]/g, ' ')
        .slice(0, WIDTH / 8 - 2)
      const left = Math.floor((WIDTH - shown.length * 8) / 2)
      for (const [at, sign] of [...shown].entries()) tileDraw(tileOf(sign), left + at * 8, top, [null, colour])
    }

    function draw(pressed: Buttons) {
      pixels.fill(GROUND)
      for (let px = 0; px < WIDTH; px++)
        for (let py = 0; py < 20; py++) pixels[py * WIDTH + px] = BARS[Math.floor((px * BARS.length) / WIDTH)]!
      write('TEST CARD', 36, AMBER)
      write(`IN PLACE OF ${coreTitle}`, 52)
      write(fileName, 68, PALE)
      write(`POINTS ${memory[0]}   STARTS ${save[0]}   DISC ${disc}`, 92)
      write(BUTTONS.filter((name) => pressed.has(name)).join(' ') || 'PRESS ANY BUTTON', 220, AMBER)
      for (const quarter of [0, 1, 2, 3])
        tileDraw(FIGURE_TILE + quarter, x + (quarter % 2) * 8, y + (quarter >> 1) * 8, [
          null,
          0xff000000,
          AMBER,
          0xffc4dcff,
        ])
    }

    return {
      width: WIDTH,
      height: HEIGHT,
      aspect: 4 / 3,
      framesPerSecond: 60,
      sampleRate: SAMPLE_RATE,
      gameLoad(bytes, name) {
        if (!bytes.length) throw new Error('The game file is empty.')
        fileName = name
        // Counted one picture later: the saved memory comes after the game.
        tone = -1
      },
      frame([pressed = new Set()]) {
        if (tone === -1) {
          save[0] = (save[0]! + 1) & 0xff
          memory[0] = save[1]!
          tone = 0
        }
        x += Number(pressed.has('right')) - Number(pressed.has('left'))
        y += Number(pressed.has('down')) - Number(pressed.has('up'))
        const isA = pressed.has('a')
        if (isA && !wasA) {
          memory[0] = save[1] = (memory[0]! + 1) % 100
          tone = 12
        }
        wasA = isA
        for (let sample = 0; sample < SAMPLE_RATE / 60; sample++) {
          phase = (phase + 880 / SAMPLE_RATE) % 1
          const value = tone > 0 ? (phase < 0.5 ? 0.08 : -0.08) : 0
          onSound(value, value)
        }
        if (tone > 0) tone--
        draw(pressed)
        return pixels
      },
      reset() {
        ;[x, y] = [152, 150]
        memory[0] = save[1]!
      },
      stateSave: () => stateBytesPack({ card: coreTitle, x, y, disc, memory, save }),
      stateLoad(bytes) {
        const state = stateBytesUnpack(bytes) as { card: string; memory: Uint8Array; save: Uint8Array } | null
        if (state?.card !== coreTitle) return false
        ;({ x, y, disc } = state as unknown as { x: number; y: number; disc: number })
        memory.set(state.memory)
        save.set(state.save)
        return true
      },
      memoryGet: (kind) => (kind === MEMORY.SYSTEM ? memory : kind === MEMORY.SAVE ? save : null),
      busRead: (address, length) => memory.slice(address, address + length),
      discChange(step) {
        disc = Math.max(1, disc + step)
      },
    }
  }
