/*
 * Pins down the compared form of titles, including results that look odd but that stored
 * `titleCompare` values may have to equal.
 */
import { expect, test } from 'vitest'
import { titleAdjust } from './titleAdjust'

// A bracket pattern stops at the first ")", so "(Disc 1 (abc) x)" leaves " x)", and the x becomes
// 10. "Vol." is dropped only directly before a letter or digit: "Vol.2" gives "2", "Vol. 2" gives
// "vol2".
test.each([
  ['Legend of Zelda, The - Ocarina of Time (USA)', 'legendofzeldaocarinaoftime'],
  ['The Legend of Zelda: Ocarina of Time / Master Quest', 'legendofzeldaocarinaoftimemasterquest'],
  ['Sonic the Hedgehog 2 [!]', 'sonichedgehog2'],
  ['Final Fantasy VII (Disc 1) [!]', 'finalfantasy7'],
  ['Grand Theft Auto V', 'grandtheftauto5'],
  ['Sonic & Knuckles', 'sonicknuckles'],
  ['Sonic and Knuckles', 'sonicknuckles'],
  ['Mega Man X', 'megaman10'],
  ['X-Men', '10men'],
  ['Episode I Racer', 'iracer'],
  ['Vol.2', '2'],
  ['Vol. 2', 'vol2'],
  ['Theme Park', 'themepark'],
  ['Tales of Symphonia (Disc 1 (abc) x)', 'talesofsymphonia10'],
  ['Saga (a) of [b] (c', 'sagaofc'],
  ['Résumé', 'rsum'],
  ['ドラゴン', ''],
  ['', ''],
  [null, ''],
])('%s is compared as "%s"', (title, adjusted) => expect(titleAdjust(title)).toBe(adjusted))
