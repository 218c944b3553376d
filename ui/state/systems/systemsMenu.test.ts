/*
 * Checks how saved menu settings divide and sort the systems, and how manufacturer groups are
 * ordered. Each case joins the codes of both lists into text, so order counts as well as
 * membership.
 */
import { expect, test } from 'vitest'
import type { System } from '../../../common/records'
import { groupSystemsByMaker, orderSystemGroups, type SystemsMenuSettings, systemsMenuSplit } from './systemsMenu'

const systems = (['PS1', 'NES', 'SNES', 'GB'] as const).map((code) => ({ code, title: code }))

// The code "gone" belongs to no system and must vanish without a trace. PS1 is both pinned and
// hidden in the last case, and hiding wins.
test.each<[SystemsMenuSettings, string, string]>([
  [{}, 'GB NES PS1 SNES', ''],
  [{ systemsOrderFlat: ['SNES', 'NES', 'gone'] }, 'SNES NES GB PS1', ''],
  [{ pinnedSystemCodes: [] }, '', 'GB NES PS1 SNES'],
  [{ pinnedSystemCodes: ['PS1', 'NES', 'gone'], hiddenSystemCodes: ['PS1', 'GB'] }, 'NES', 'SNES'],
])('with the settings %j the menu shows %s and keeps %s behind "Other"', (settings, pinned, others) => {
  const split = systemsMenuSplit(systems, settings)
  const codes = (rows: { code: string }[]) => rows.map(({ code }) => code).join(' ')
  expect([codes(split.pinned), codes(split.others)]).toEqual([pinned, others])
})

test('manufacturers stand in the saved order, the others after them by name', () => {
  const makers = ['SONY', 'LASER_DISCS', undefined, 'SEGA', 'SONY', 'ATARI']
  const groups = groupSystemsByMaker(makers.map((manufacturer) => ({ manufacturer }) as System))
  expect(groups.get('SONY')).toHaveLength(2)
  // NEC is saved but has no group, so it is dropped.
  expect(orderSystemGroups([...groups.keys()], ['SEGA', 'NEC'])).toEqual([
    'SEGA',
    'ATARI',
    'LASER_DISCS',
    'Other',
    'SONY',
  ])
})
