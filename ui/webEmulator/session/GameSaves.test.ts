/*
 * Runs `GameSaves` against a map that stands for the core's file system and against IPC answers in
 * which the disk is full unless a test says otherwise. Most tests place the stored saves, change
 * files as a core would, and check what reached the disk or the cloud. The clock is fake, so
 * anything that waits for a delay settles only when a test moves the time, mostly through
 * `settled`. Answers for `webSavesTake` have to be added before `savesBegin`, which asks for them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { WebSaveFile } from '../../../common/channel/emulator'
import type { UserFile } from '../../../common/records'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import type { Corvane } from '../runtime/Corvane'
import { GameSaves } from './GameSaves'

const FOLDER = '/home/web_user/retroarch/userdata/saves/Core'

let core: IpcStandIn
/**
 * Both sides use it: `place` writes the stored saves into it, and the tests write what the core
 * saves.
 */
let files: Map<string, Uint8Array>
const corvane = {
  sendCommand: () => undefined,
  getEmscriptenFS: () => ({
    mkdirTree: () => undefined,
    writeFile: (path: string, bytes: Uint8Array) => files.set(path, bytes),
  }),
  // The game is 'Hero (USA)' here but 'Hero' on the disk, so `place` writes each save under both
  // names, and changes must find their way back to 'Hero.srm'.
  getEmulator: () => ({
    romBaseName: 'Hero (USA)',
    sramFilePath: `${FOLDER}/Hero (USA).srm`,
    fs: { walkFiles: () => [...files.keys()].map((path) => ({ path })), readBytes: (path: string) => files.get(path) },
  }),
} as unknown as Corvane

const bytesOf = (...values: number[]) => new Uint8Array(values)

async function savesBegin() {
  const saves = await GameSaves.take({ id: 'file' } as UserFile)
  saves.place(corvane)
  return saves
}

beforeEach(() => {
  vi.useFakeTimers()
  files = new Map()
  core = ipcStandIn({
    apiEmulator: {
      webSavesTake: () => ({
        battery: { fileName: 'Hero.srm', bytes: bytesOf(1) },
        others: [{ fileName: 'Hero.rtc', bytes: bytesOf(9) }],
      }),
      // Refuses every write, which sends a save on to `webSavesMemorySend`. The null there means
      // that the cloud took it.
      webSaveKeep: () => Promise.reject(new Error('The disk is full.')),
      webSavesMemorySend: () => null,
    },
  })
})
afterEach(() => vi.useRealTimers())

/**
 * Ten seconds outlast both the 120 ms that a core gets for writing and the 8 seconds that a silent
 * cloud gets.
 */
async function settled<Answer>(answer: Promise<Answer>) {
  await vi.advanceTimersByTimeAsync(10_000)
  return answer
}

test('on a full disk the whole save goes to the cloud, with the file that the core has written, and only once', async () => {
  const saves = await savesBegin()
  // 'Hero.srm' in the core's files still holds 1. Both paths have the same name on the disk, and
  // the changed one has to win.
  files.set(`${FOLDER}/Hero (USA).srm`, bytesOf(2))
  expect(await settled(saves.secure(corvane))).toBeNull()
  // The disk still refuses, but the save equals the one last sent from memory, so it is not sent
  // again.
  expect(await settled(saves.secureAtOnce(corvane))).toBeNull()
  const sent = core.callsOf('apiEmulator', 'webSavesMemorySend').map(([, whole]) => whole as WebSaveFile[])
  expect(sent.map((whole) => whole.map(({ fileName, bytes }) => `${fileName} ${bytes[0]}`).sort())).toEqual([
    ['Hero.rtc 9', 'Hero.srm 2'],
  ])
})

test('a game that was only opened writes no save, also where its clock runs', async () => {
  // Without a stored save nothing counts as kept, and only then are blank memory and a lone clock
  // passed over.
  core.answersAdd({
    apiEmulator: { webSavesTake: () => ({ battery: null, others: [] }), webSaveKeep: () => undefined },
  })
  const saves = await savesBegin()
  files.set(`${FOLDER}/Hero (USA).srm`, new Uint8Array(8).fill(255)).set(`${FOLDER}/Hero (USA).rtc`, bytesOf(9))
  expect(await settled(saves.secure(corvane))).toBeNull()
  expect(core.callsOf('apiEmulator', 'webSaveKeep')).toEqual([])
  // One byte other than 255 makes it a real save. The clock then goes along, which makes two
  // writes.
  files.set(`${FOLDER}/Hero (USA).srm`, bytesOf(255, 1))
  expect(await settled(saves.secure(corvane))).toBeNull()
  expect(core.callsOf('apiEmulator', 'webSaveKeep')).toHaveLength(2)
})

test('a loss is told when the cloud is silent, too, and when the core has crashed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  // Never settles, so only the time limit in `filesSecure` can end the wait.
  core.answersAdd({ apiEmulator: { webSavesMemorySend: () => new Promise<never>(() => undefined) } })
  const saves = await savesBegin()
  files.set(`${FOLDER}/Hero (USA).srm`, bytesOf(2))
  expect(await settled(saves.secure(corvane))).toBe('The disk is full. The cloud does not answer.')
  const crashed = {
    ...corvane,
    // Throws when the files are to be read, as a core does whose memory is gone.
    getEmulator: () => expect.unreachable('memory access out of bounds'),
  } as unknown as Corvane
  expect(await settled(saves.secure(crashed))).toMatch(/cannot be read/)
  expect(await settled(saves.secureAtOnce(crashed))).toMatch(/cannot be read/)
})

test('a crashed core replaces no save with one that is half written', async () => {
  const kept: unknown[] = []
  core.answersAdd({ apiEmulator: { webSaveKeep: (_file, _name, bytes) => void kept.push((bytes as Uint8Array)[0]) } })
  const saves = await savesBegin()
  const path = `${FOLDER}/Hero (USA).srm`
  files.set(path, bytesOf(2))
  expect(await settled(saves.secure(corvane))).toBeNull()
  const crashing = {
    ...corvane,
    // Writes a 3, notes the crash and fails, all within one command. From then on `filesRead`
    // returns what it read before, which is the 2 that is already on the disk.
    sendCommand() {
      files.set(path, bytesOf(3))
      saves.crashNote()
      throw new WebAssembly.RuntimeError('unreachable')
    },
  } as unknown as Corvane
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  expect(await settled(saves.secure(crashing))).toBeNull()
  // Even with a core that answers again, the noted crash keeps the 3 from being read.
  expect(await settled(saves.secureAtOnce(corvane))).toBeNull()
  expect(kept).toEqual([2])
})

test("the memory of a challenge is not saved, and the player's own counts again when it is back", async () => {
  const kept: unknown[] = []
  core.answersAdd({ apiEmulator: { webSaveKeep: (_file, _name, bytes) => void kept.push((bytes as Uint8Array)[0]) } })
  const saves = await savesBegin()
  const path = `${FOLDER}/Hero (USA).srm`
  files.set(path, bytesOf(2))
  // Writes the 2 first; only a save without loss marks the memory as foreign.
  expect(await settled(saves.memoryLeave(corvane))).toBeNull()
  files.set(path, bytesOf(3))
  // Null although nothing is written: foreign memory gives an empty list of files.
  expect(await settled(saves.secure(corvane))).toBeNull()
  expect(await settled(saves.secureAtOnce(corvane))).toBeNull()
  await saves.memoryReturn()
  files.set(path, bytesOf(4))
  expect(await settled(saves.secure(corvane))).toBeNull()
  expect(kept).toEqual([2, 4])
})

test('the disk gets what the game saves while an upload is slow, also at its end', async () => {
  const kept: unknown[] = []
  core.answersAdd({
    apiEmulator: {
      webSaveKeep: (_file, _name, bytes) => void kept.push((bytes as Uint8Array)[0]),
      webSavesSend: () => new Promise<never>(() => undefined),
    },
  })
  const saves = await savesBegin()
  const path = `${FOLDER}/Hero (USA).srm`
  saves.watch(corvane)
  files.set(path, bytesOf(2))
  // The 300 second timer fires once in this time. Its upload never ends, and the looks every 3
  // seconds must go on regardless.
  await vi.advanceTimersByTimeAsync(310_000)
  expect(core.callsOf('apiEmulator', 'webSavesSend')).toHaveLength(1)
  files.set(path, bytesOf(3))
  // Long enough for the next look, at 312 seconds, and its 120 ms of waiting.
  await vi.advanceTimersByTimeAsync(5000)
  expect(kept).toEqual([2, 3])
  saves.unwatch()
  files.set(path, bytesOf(4))
  void saves.secureAtOnce(corvane).then(() => saves.send())
  // The look at 315 seconds may still hold the turn for 120 ms, and `secureAtOnce` waits behind
  // it.
  await vi.advanceTimersByTimeAsync(200)
  expect(kept).toEqual([2, 3, 4])
  // True for the upload during play, false for the one at the end.
  expect(core.callsOf('apiEmulator', 'webSavesSend').map(([, isPlaying]) => isPlaying)).toEqual([true, false])
})
