// What only Windows does is played by made-up programs: PowerShell knows the windows and families that the scripts of a
// test have noted, and as on Windows a process keeps the id of a parent that has ended.
import { readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import { GameOutput } from './GameOutput'
import { GameWatch } from './GameWatch'

/**
 * Words in the command pick the answer: living children of an id, 1 or 0 for each id by whether
 * its window file exists, or a start time. That time is constant, so an adopted process never
 * looks like a stranger with the same id.
 */
const POWERSHELL = `
noted() { for id in $(echo "$1" | grep -o '[0-9]*'); do grep -s "^$id " family | cut -d' ' -f2; done; }
living() { while read id; do kill -0 $id 2>/dev/null && echo $id; done; }
case "$*" in
  *ParentProcessId*) noted "$(echo "$*" | grep -o 'ParentProcessId=[0-9]*')" | living;;
  *MainWindowHandle*) for id in $(echo "$*" | sed 's/.*-Id \\([0-9,]*\\).*/\\1/; s/,/ /g'); do ls window-$id 2>/dev/null | tee -a seen | wc -l; done;;
  *StartTime*) echo 1;;
esac
exit 0`

let folder = ''
const started: number[] = []
beforeEach(() => {
  folder = folderTemporary()
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
  // The scripts are real processes that need real time, so `setTimeout` and the clocks stay real
  // and just the interval of the watch is played.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  scriptWrite('powershell.exe', POWERSHELL)
  scriptWrite('taskkill', 'kill -9 $2')
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
  // `splice(0)` also empties the list, so the next test does not kill an id that the system has
  // given to another process.
  for (const pid of started.splice(0)) {
    try {
      process.kill(pid, 'SIGKILL')
    } catch {} // It has ended in the test.
  }
})

const scriptWrite = (name: string, lines: string) =>
  fileWrite(join(folder, name), `#!/bin/sh\ncd ${folder}\n${lines}\n`, 0o755)

function watchStart(exe: string, execCommand: string, clArgs: string[] = []) {
  const [onHandoff, onEnd] = [vi.fn(), vi.fn()]
  const command = { clFlags: [], clArgs, execCommand, spawnArgs: {} }
  const watch = new GameWatch({ command, exe, output: new GameOutput(folder, exe), onHandoff, onEnd })
  if (watch.processId) started.push(watch.processId)
  return { watch, onHandoff, onEnd }
}

/**
 * Ten seconds at one go would be mostly lost, as a tick returns at once while an earlier one waits
 * for its answer. The real 80 ms give the scripts time for it.
 */
async function secondsPass(count: number) {
  for (let second = 0; second < count; second++) {
    vi.advanceTimersByTime(1000)
    await delay(80)
  }
}

/** However slowly a busy computer answers. */
const secondsPassUntil = (check: () => void) =>
  vi.waitFor(
    () => {
      vi.advanceTimersByTime(1000)
      check()
    },
    { timeout: 10_000, interval: 80 },
  )

async function processNoted(name: string): Promise<number> {
  // A missing file throws and an empty one gives 0, so both are tried again until the script has
  // written its id.
  const pid = await vi.waitFor(() => {
    const found = Number(readFileSync(join(folder, name), 'utf8'))
    expect(found).toBeGreaterThan(0)
    return found
  })
  started.push(pid)
  return pid
}

/**
 * Evaluated while the file loads, before `beforeEach` pretends to be on Windows, so this is the
 * real platform.
 */
const testOnLinux = test.runIf(process.platform === 'linux')

testOnLinux(
  'an emulator that stays without a window is ended, but not while what it has started shows one',
  async () => {
    scriptWrite('child', 'echo "$PPID $$" >> family; echo $$ > child.pid; exec sleep 60')
    scriptWrite('helper', 'echo "$PPID $$" >> family; ./child')
    const { watch, onEnd } = watchStart('emulator', scriptWrite('emulator', './helper & exec sleep 60'))
    const windowOf = (pid: number | undefined) => join(folder, `window-${pid}`)
    const child = await processNoted('child.pid')
    fileWrite(windowOf(child))
    // No window of the emulator has been seen yet, so these ticks do not count towards the limit
    // of 8.
    await secondsPass(10)
    fileWrite(windowOf(watch.processId))
    // The file alone is not enough: the watch must have asked while it existed. The dash and the
    // line break keep id 12 from matching 123 or 412.
    await secondsPassUntil(() => expect(readFileSync(join(folder, 'seen'), 'utf8')).toContain(`-${watch.processId}\n`))
    rmSync(windowOf(watch.processId))
    await secondsPass(20)
    expect(onEnd).not.toHaveBeenCalled()
    rmSync(windowOf(child))
    await secondsPassUntil(() => expect(onEnd.mock.calls).toEqual([['forced_kill_background']]))
    expect(watch.failedAfterMs).toBeUndefined()
  },
)

testOnLinux('a PC game goes on when its starter has ended', async () => {
  scriptWrite('game', 'echo "$PPID $$" >> family; echo $$ > game.pid; exec sleep 60')
  scriptWrite('starter', 'echo "$PPID $$" >> family; until [ -e go ]; do sleep 0.05; done; ./game & sleep 0.1')
  const { onHandoff, onEnd } = watchStart('native', scriptWrite('interpreter', './starter; true'))
  await vi.waitFor(() => expect(readFileSync(join(folder, 'family'), 'utf8')).toBeTruthy())
  // The starter must be noticed while it lives. Once it has ended, `living` drops it from the
  // children of the interpreter, and the way to the game is lost.
  await secondsPass(2)
  fileWrite(join(folder, 'go'))
  const game = await processNoted('game.pid')
  await vi.waitFor(() => expect(onHandoff).toHaveBeenCalledWith(game), 5000)
  await secondsPass(2)
  expect(onEnd).not.toHaveBeenCalled()
})

testOnLinux('a program that the system refuses at once fails as any other', async () => {
  // Linux refuses a single argument of this size, although the program exists. Node then throws
  // from `spawn` itself, yet the caller must see the usual rejection and one "error".
  const tooLong = 'x'.repeat(1024 * 1024)
  const { watch, onEnd } = watchStart('emulator', '/bin/true', [tooLong])
  await expect(watch.started).rejects.toThrow('true cannot be started: ')
  expect(onEnd.mock.calls).toEqual([['error']])
})
