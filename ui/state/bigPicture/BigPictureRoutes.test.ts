/*
 * Builds addresses of the TV mode and reads them back, so that writer and parser stay in step.
 * Values that the builders would not write must fall back to a default or to null.
 */
import { expect, test } from 'vitest'
import {
  bigPictureGameHref,
  dashboardSectionHref,
  isBigPicturePath,
  isBigPictureSubPage,
  parseDashboardSectionParams,
  sanitizeBigPictureReturnHref,
  webEmulatorPlayHref,
} from './BigPictureRoutes'

test('an address leads back to a card, and one that was tampered with to the first', () => {
  const href = dashboardSectionHref('recentlyPlayed', 3)
  expect(href).toBe('/bigPicture?view=dashboard&zone=dashboard&ds=recentlyPlayed&dsi=3')
  const parse = (query: string) => parseDashboardSectionParams(new URLSearchParams(query))
  expect(parse(href.split('?')[1]!)).toEqual({ section: 'recentlyPlayed', sectionIndex: 3, zoneDashboard: true })
  // Every object inherits toString, so only a check for own keys turns it down as a section.
  // "many" becomes NaN, and that becomes 0.
  expect(parse('ds=toString&dsi=many')).toEqual({ section: null, sectionIndex: 0, zoneDashboard: false })
  expect(dashboardSectionHref('challenges', -2)).toContain('dsi=0')
})

test('the way back from a game stays within the TV mode', () => {
  // Index 0 is a real place in the grid and must stay in the address; only null, undefined and an
  // empty string drop it.
  const returnHref = bigPictureGameHref({ id: '7', code: 'NES', gi: 0 })
  expect(returnHref).toBe('/bigPicture/game?id=7&code=NES&gi=0')
  const play = webEmulatorPlayHref({ gameId: '7', userFileId: 'a', code: '', gi: 0, returnHref })
  const query = new URLSearchParams(play.split('?')[1])
  // The empty code is left out, while gi stays although it is 0.
  expect([...query.keys()]).toEqual(['id', 'userFileId', 'gi', 'return'])
  expect(sanitizeBigPictureReturnHref(query.get('return'))).toBe(returnHref)
  // In turn: a page outside the TV mode, an escape that cannot be decoded, a path with a host in
  // front, and two empty values.
  for (const value of ['/library/dashboard', '%2Fbig%', '//evil.example/bigPicture', '', null])
    expect(sanitizeBigPictureReturnHref(value)).toBeNull()
})

// Slashes at the end do not change the screen. "/bigPictures" shows that the name must be followed
// by a slash or the end of the path.
test.each([
  ['/bigPicture/search///', true, true],
  ['/bigPicture/', false, true],
  ['/bigPicture/game', false, true],
  ['/webEmulator/play', false, true],
  ['/bigPictures', false, false],
  ['/login', false, false],
])('%s stands below the systems: %s, in the TV mode: %s', (path, isSubPage, isInMode) => {
  expect([isBigPictureSubPage(path), isBigPicturePath(path)]).toEqual([isSubPage, isInMode])
})
