/*
 * Checks that trash folders are recognised below a library folder, and that the chosen folder's
 * own name does not count.
 */
import { expect, test } from 'vitest'
import { isTrashed } from './isTrashed'

// In '/nas/.recycle' the match ends at 4 + 9 = 13, which is not beyond the folder's 13 characters.
// '#recycled' fails because a separator or the end must follow the name.
test.each([
  ['/media/me/disk', '/media/me/disk/.Trash-1000/files/Hero.gb', true],
  ['/home/me', '/home/me/.local/share/Trash', true],
  ['/Volumes/share/roms', '/Volumes/share/roms/.Trashes/501/Hero.gb', true],
  ['\\\\nas\\roms', '\\\\nas\\roms\\$Recycle.Bin\\S-1-5-21\\$R1.gb', true],
  ['/nas/roms/', '/nas/roms/#recycle/gb/Hero.gb', true],
  ['/nas/roms', '/nas/roms/@Recycle', true],
  ['/nas/.recycle', '/nas/.recycle/Hero.gb', false],
  ['/nas/.recycle/', '/nas/.recycle/Hero.gb', false],
  ['/home/me/roms', '/home/me/roms/Trash/#recycled/Hero.gb', false],
])('in %s, %s lies in the trash: %s', (folder, path, expected) => {
  expect(isTrashed(path, folder)).toBe(expected)
})
