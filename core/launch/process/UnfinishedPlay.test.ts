import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import { isStillPlayed, type Played, UnfinishedPlay } from './UnfinishedPlay'

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

const played = (player: string): Played => ({ userFile: null, userEmulator: {} as Played['userEmulator'], player })

test('a running game stays noted while the saves of the one before it are still sent', async () => {
  const note = new UnfinishedPlay(join(folderTemporary(), 'unfinished-play.json'))
  const [first, second] = [played('first'), played('second')]
  await note.started(process.pid, first)
  await note.started(process.pid, second)
  note.finished(first)
  expect(note.noteGet()).toMatchObject(second)
  note.finished(second)
  expect(note.noteGet()).toBeNull()
})

test('a game that has ended before it could be noted leaves no note', async () => {
  const note = new UnfinishedPlay(join(folderTemporary(), 'unfinished-play.json'))
  const game = played('first')
  const noted = note.started(process.pid, game)
  note.finished(game)
  await noted
  expect(note.noteGet()).toBeNull()
})

// Scripts stand in for the programs of Windows.
test.skipIf(process.platform === 'win32')('a game is also noted where PowerShell is restricted', async () => {
  const folder = folderTemporary()
  const scriptWrite = (name: string, lines: string) => fileWrite(join(folder, name), `#!/bin/sh\n${lines}\n`, 0o755)
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
  scriptWrite('powershell.exe', 'echo "Cannot invoke method in this language mode." >&2; exit 1')
  scriptWrite(
    'tasklist',
    `[ "$2" = "PID eq ${process.pid}" ] && echo '"game.exe","${process.pid}","Console","1","9 K"'`,
  )
  const play = new UnfinishedPlay(join(folder, 'unfinished-play.json'))
  await play.started(process.pid, played('first'))
  const note = play.noteGet()!
  expect(note).toMatchObject({ pid: process.pid, startedAt: '', program: 'game.exe' })
  expect(await isStillPlayed(note)).toBe(true)

  scriptWrite('tasklist', `echo '"svchost.exe","${process.pid}","Services","0","9 K"'`)
  expect(await isStillPlayed(note)).toBe(false)
  scriptWrite('tasklist', 'exit 1')
  expect(await isStillPlayed(note)).toBe(true)
  expect(await isStillPlayed({ ...note, pid: 2 ** 22 + 1 })).toBe(false)
})
