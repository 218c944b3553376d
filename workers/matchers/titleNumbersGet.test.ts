/*
 * Checks which numbers are read from a title, written as digits or Roman numerals, without those
 * of discs and versions.
 */
import { expect, test } from 'vitest'
import { titleNumbersGet } from './titleNumbersGet'

// Numbers are sorted as text, so 40000 stands before 7 and 10 before 2.
test.each([
  ['Star Quest II', '2'],
  ['Star_Quest_2 (USA) (Disc 1) [v1.2]', '2'],
  ['Star Quest 2 Disc 3 of 4 v1.1', '2'],
  ['Star Quest CD1', ''],
  ['Star Quest v1.1', ''],
  ['Star Quest V', '5'],
  ['Star Quest XIX', '19'],
  ['Star Quest 1', ''],
  ['Star Quest I', ''],
  ['Star Quest I & II', '1 2'],
  ['Star Quest X2', '10 2'],
  ['Star Quest 3-D', '3d'],
  ["Star Quest '98", '98'],
  ['007 in 40,000 Mix', '40000 7'],
  ['starquest3', '3'],
  ['', ''],
])('the numbers of "%s" are "%s"', (title, numbers) => expect(titleNumbersGet(title)).toBe(numbers))
