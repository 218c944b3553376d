import { expect, test } from 'vitest'
import type { UserGame } from '../../common/records'
import { playFilesGet } from './playFiles'

const titlesOf = (...files: [title: string, path: string][]) => {
  const userFiles = files.map(([title, path], id) => ({ id: String(id), title, path }))
  return playFilesGet({ userFiles } as unknown as UserGame).files.map(
    ({ displayTitle, folder }) => displayTitle + (folder ? ` in ${folder}` : ''),
  )
}

test('versions of a game are told apart by their titles, else by their file names, else by their folders', () => {
  expect(titlesOf(['Castle', '/nes/castle.nes'], ['Castle II', '/nes/castle.nes'])).toEqual(['Castle', 'Castle II'])
  expect(titlesOf(['Castle', 'D:\\nes\\a.nes'], ['Castle', 'D:\\nes\\b.nes'])).toEqual(['a.nes', 'b.nes'])
  expect(titlesOf(['Castle', '/nes/a.nes'], ['Castle', '/stick/a.nes'], ['Castle', '/nes/b.nes'])).toEqual([
    'a.nes in /nes/',
    'a.nes in /stick/',
    'b.nes',
  ])
})
