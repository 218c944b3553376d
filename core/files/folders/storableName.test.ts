import { expect, test } from 'vitest'
import { storableNameOf, storableNamesOf } from './storableName'

test.each([
  ['Quest: "7"?.srm', 'Quest_ _7__.srm'],
  ['<a>/b|c*/d\ne', '_a_/b_c_/d_e'],
  ['Mr. /Ends...', 'Mr__/Ends___'],
  ['con.srm', '_con.srm'],
  ['Card/NUL', 'Card/_NUL'],
  ['../.hidden/Console 2. Part.srm', '../.hidden/Console 2. Part.srm'],
])('Windows stores %s as %s', (name, stored) => {
  expect(storableNameOf(name, 'win32')).toBe(stored)
  expect(storableNameOf(name, 'linux')).toBe(name)
})

test('no file takes the name of another one on Windows', () => {
  const names = ['x:.srm', 'x?.srm', 'x_.srm', 'a?/', 'a?/b', 'A', 'a', 'a']
  const stored = ['x__.srm', 'x___.srm', 'x_.srm', 'a_/', 'a_/b', 'A_', 'a', 'a']
  expect(storableNamesOf(names, 'win32')).toEqual(stored)
  expect(storableNamesOf(names, 'linux')).toEqual(names)
})
