import { join } from 'node:path'
import { expect, test } from 'vitest'
import { folderTemporary } from '../../../tests/support/temporaryFiles'
import { type Played, UnfinishedPlay } from './UnfinishedPlay'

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
