// Stands in for every console that we have no core for: it says what it is, and shows what reaches it. Games that are a
// table of scenes tell trackers of a run.
import { type SceneTable, sceneTableRead, sceneWrite, shownBytesText } from '../../gameFiles/sceneTable'
import { FIGURE_TILE } from '../../gameFiles/screenTiles'
import { archiveRead } from '../gameFileRead'
import { type ButtonName, type Buttons, type Machine, type MachineInput, MEMORY, SAMPLE_RATE } from '../Machine'
import { textDraw, tileDraw } from '../pictureText'

const WIDTH = 320
const HEIGHT = 240
const FIGURE = 16
const SAVE_LENGTH = 8192
const KIB = 1024
/** What the consoles have for their games; all others get as much as most of them. */
const MEMORY_LENGTHS: Record<string, number | undefined> = {
  ATARI2600: 128,
  SG1000: KIB,
  COLECOVISION: KIB,
  SMS: 8 * KIB,
  GG: 8 * KIB,
  PCE: 8 * KIB,
  SUPERGRAFX: 32 * KIB,
  ATARI7800: 4 * KIB,
  NGP: 12 * KIB,
  NGPC: 12 * KIB,
  WONDERSWAN: 16 * KIB,
  SNES: 128 * KIB,
  SATELLAVIEW: 128 * KIB,
  SEGACD: 512 * KIB,
  '32X': 256 * KIB,
  PCECD: 256 * KIB,
  PS1: 2048 * KIB,
  N64: 4096 * KIB,
  DS: 4096 * KIB,
}
const MEMORY_LENGTH = 64 * KIB
const VIDEO_LENGTH = 16 * KIB
const LINE_LENGTH = 38
/** Of the files that can be a table of scenes. All other archives are games as they are. */
const SCENE_ENDINGS = ['.sms']

const INK = 0xffffffff
const PALE = 0xffb8a898
const AMBER = 0xff0b9ef5
const GROUND = 0xff221b17
const BARS = [0xffe8e8e8, 0xff24c6e6, 0xffd4c02e, 0xff3fb950, 0xffc04fd0, 0xff3a4bd9, 0xffc8543a]
const FIGURE_COLOURS = [null, 0xff000000, AMBER, 0xffc4dcff]
const SHOWN: ButtonName[] = ['up', 'down', 'left', 'right', 'a', 'b', 'x', 'y', 'l', 'r', 'l2', 'r2', 'select', 'start']
const TONE = { hertz: 880, loudness: 0.08, pictures: 12 }

// Sega's CD console writes one file for each of its BIOS versions, unless it is told to keep one for each game.
const CD_SAVE_OPTION = 'genesis_plus_gx_system_bram'

export function testCardMachine({ coreTitle, systems, memoryTake, onSound }: MachineInput): Machine {
  let [memory, save, video] = [new Uint8Array(), new Uint8Array(), new Uint8Array()]
  const picture = { width: WIDTH, height: HEIGHT, pixels: new Uint32Array(WIDTH * HEIGHT) }
  const options = new Map<string, string>()
  let system = systems[0]
  let [fileName, optionLast, cheatCount, discs] = ['', '', 0, ['']]
  let [x, y, disc, tone, phase] = [0, 0, 0, 0, 0]
  let [wasA, wasStart] = [false, false]
  let [table, tableFile]: [SceneTable | null, Uint8Array] = [null, save]
  /** From 1 on. Before START is pressed the memory is empty. */
  let scene = 0

  const systemOf = (name: string) =>
    systems.find(({ endings }) => endings.some((ending) => name.toLowerCase().endsWith(`.${ending}`))) ?? systems[0]

  const write = (text: string, top: number, colour = INK) => textDraw(picture, text, top, colour)

  function shownLines({ shown }: SceneTable): string[] {
    const lines = ['']
    for (const bytes of shown) {
      const text = shownBytesText(bytes, bytes.isOfFile ? tableFile : memory)
      const line = `${lines.at(-1)}   ${text}`.trim()
      if (line.length > LINE_LENGTH) lines.push(text)
      else lines[lines.length - 1] = line
    }
    return lines
  }

  function sceneNext({ scenes }: SceneTable) {
    scene = (scene % scenes.length) + 1
    memory.fill(0)
    sceneWrite(memory, scenes[scene - 1]!)
  }

  function draw(players: readonly Buttons[]) {
    picture.pixels.fill(GROUND)
    for (let at = 0; at < WIDTH * 20; at++) picture.pixels[at] = BARS[Math.floor(((at % WIDTH) * BARS.length) / WIDTH)]!
    write('TEST CARD', 32, AMBER)
    write(system?.title ?? '', 48)
    write(`IN PLACE OF ${coreTitle}`, 60, PALE)
    write(discs[disc] || fileName, 78, PALE)
    const discText = discs.length > 1 ? `   DISC ${disc + 1} OF ${discs.length}` : ''
    if (table) {
      write(scene ? `SCENE ${scene} OF ${table.scenes.length}` : 'START: FIRST SCENE', 96)
      for (const [at, line] of shownLines(table).entries()) write(line, 140 + at * 12)
    } else write(`POINTS ${memory[0]}   STARTS ${save[0]}${discText}`, 96)
    if (cheatCount) write(`CHEATS ON: ${cheatCount}`, 112, PALE)
    if (optionLast) write(optionLast, 122, PALE)
    for (const [at, pressed] of players.slice(0, 2).entries()) {
      const names = SHOWN.filter((name) => pressed.has(name)).join(' ')
      if (names || at === 0) write(names || 'PRESS ANY BUTTON', 214 + at * 12, AMBER)
    }
    for (const quarter of [0, 1, 2, 3])
      tileDraw(picture, FIGURE_TILE + quarter, x + (quarter % 2) * 8, y + (quarter >> 1) * 8, FIGURE_COLOURS)
  }

  function soundPass() {
    for (let sample = 0; sample < SAMPLE_RATE / 60; sample++) {
      phase = (phase + TONE.hertz / SAMPLE_RATE) % 1
      const value = tone > 0 ? (phase < 0.5 ? TONE.loudness : -TONE.loudness) : 0
      onSound(value, value)
    }
    if (tone > 0) tone--
  }

  const start = () => {
    ;[x, y, wasA, wasStart, scene] = [(WIDTH - FIGURE) >> 1, 180, false, false, 0]
    if (table) memory.fill(0)
    else memory[0] = save[1]!
  }
  const within = (value: number, end: number) => Math.max(0, Math.min(end - FIGURE, value))

  return {
    framesPerSecond: 60,

    saveNameGet(file, game) {
      if (systemOf(file.discs[0] ?? file.name)?.code !== 'SEGACD') return null
      return options.get(CD_SAVE_OPTION) === 'per game' ? `${game}.brm` : 'scd_U.brm'
    },
    gameLoad(file) {
      if (!file.bytes.length) throw new Error(`${file.name} is empty.`)
      fileName = file.name
      discs = file.discs.length ? file.discs : ['']
      const packed = /\.zip$/i.test(fileName) ? archiveRead(file.bytes, SCENE_ENDINGS) : null
      tableFile = packed?.bytes ?? file.bytes
      table = sceneTableRead(tableFile)
      system = systemOf(discs[0] || (table && packed ? packed.name : fileName))
      const length = MEMORY_LENGTHS[system?.code ?? ''] ?? MEMORY_LENGTH
      const taken = memoryTake(length + SAVE_LENGTH + VIDEO_LENGTH)
      memory = taken.subarray(0, length)
      save = taken.subarray(length, length + SAVE_LENGTH)
      video = taken.subarray(length + SAVE_LENGTH)
      if (file.save) save.set(file.save.subarray(0, SAVE_LENGTH))
      save[0] = (save[0]! + 1) & 0xff
      start()
    },

    // The program may patch what follows the table.
    identityGet: () => table && tableFile.subarray(0, tableFile.indexOf(0)),

    frame(players) {
      const pressed: Buttons = players[0] ?? new Set()
      x = within(x + Number(pressed.has('right')) - Number(pressed.has('left')), WIDTH)
      y = within(y + Number(pressed.has('down')) - Number(pressed.has('up')), HEIGHT)
      if (pressed.has('a') && !wasA) {
        if (!table) memory[0] = save[1] = (memory[0]! + 1) % 100
        tone = TONE.pictures
      }
      if (table && pressed.has('start') && !wasStart) sceneNext(table)
      ;[wasA, wasStart] = [pressed.has('a'), pressed.has('start')]
      soundPass()
      draw(players)
      return picture
    },
    reset: start,

    stateSave: () => ({ x, y, disc, scene, memory, save, video }),
    stateLoad(state) {
      const kept = state as Record<'x' | 'y' | 'disc' | 'scene', number> &
        Record<'memory' | 'save' | 'video', Uint8Array>
      // States of earlier builds have neither scene nor video memory.
      ;({ x, y, disc, scene = 0 } = kept)
      memory.set(kept.memory)
      save.set(kept.save)
      if (kept.video) video.set(kept.video)
      return true
    },
    saveGet: () => save,
    memoryGet: (kind) => ({ [MEMORY.SYSTEM]: memory, [MEMORY.SAVE]: save, [MEMORY.VIDEO]: video })[kind] ?? null,
    busRead: (address, length) => memory.slice(address, address + length),

    cheatsSet(cheats) {
      cheatCount = cheats.length
    },
    discSet(index) {
      disc = index
    },
    optionSet(key, value) {
      options.set(key, value)
      optionLast = `${key}: ${value}`
    },
  }
}
