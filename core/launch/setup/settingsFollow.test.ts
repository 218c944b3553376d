import { expect, test } from 'vitest'
import { folderNameReplace } from './settingsFollow'

test.each([
  ['savefile_directory = "/games/ra/saves"', 'savefile_directory = "/new/ra/saves"'],
  ['rompath  /games/ra;/other/games/ra', 'rompath  /new/ra;/other/games/ra'],
  ["hdd = '/games/ra'\n<path>/games/ra</path>", "hdd = '/new/ra'\n<path>/new/ra</path>"],
  ['a = "/games/ra 2/x"\nb = /games/retro/ra\nc = /games/ra.old', null],
])('the settings %j name the new folder', (text, expected) => {
  expect(folderNameReplace(text, '/games/ra', '/new/ra', 'linux')).toBe(expected ?? text)
})

test('the new folder can lie in the old one, and the old one in the new', () => {
  const text = 'a = "/games/ra/saves"\nb = "/games/states"'
  expect(folderNameReplace(text, '/games', '/games/ra', 'linux')).toBe('a = "/games/ra/saves"\nb = "/games/ra/states"')
  expect(folderNameReplace(text, '/games/ra', '/games', 'linux')).toBe('a = "/games/saves"\nb = "/games/states"')
})

test('on Windows, paths are found in any letter case and with all kinds of slashes', () => {
  const replaced = (text: string) => folderNameReplace(text, 'C:\\Games\\Ra', 'D:\\New', 'win32')
  expect(replaced('x = "c:\\games\\ra\\saves"\ny=C:/Games/Ra/saves\n"z": "C:\\\\Games\\\\Ra"')).toBe(
    'x = "D:\\New\\saves"\ny=D:/New/saves\n"z": "D:\\\\New"',
  )
  // The stick has another letter today.
  expect(folderNameReplace('x = "E:\\saves"', 'E:\\', 'F:\\', 'win32')).toBe('x = "F:\\saves"')
})
