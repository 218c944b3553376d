import { expect, test } from 'vitest'
import type { Game, UserGame } from '../../common/records'
import { heroBannerPick } from './heroBannerPick'

const pictures = { urlLogo: 'logo', urlTitle: 'title', urlScreenshot: 'scene', urlHeader: 'header', urlHero: 'hero' }
const pick = (systemCode: string, urls: (keyof typeof pictures)[], own?: Partial<UserGame>) => {
  const game = { systemCode, ...Object.fromEntries(urls.map((name) => [name, pictures[name]])) } as unknown as Game
  return heroBannerPick(game, own ? ({ game, ...own } as UserGame) : null)
}

test.each([
  { why: 'the logo over the hero', banner: pick('SNES', ['urlLogo', 'urlHero']), is: ['hero', 'logo', 'top'] },
  {
    why: "the logo over the player's own background",
    banner: pick('SNES', ['urlLogo', 'urlHero'], { urlBackground: 'mine' }),
    is: ['mine', 'logo', 'top'],
  },
  {
    why: 'on Genesis the logo over the title screen',
    banner: pick('GENESIS', ['urlLogo', 'urlTitle']),
    is: ['title', 'logo', 'center'],
  },
  {
    why: 'elsewhere the title screen alone',
    banner: pick('SNES', ['urlLogo', 'urlTitle']),
    is: ['title', undefined, 'top'],
  },
  { why: 'on PC the header alone', banner: pick('PC', ['urlHeader', 'urlTitle']), is: ['header', undefined, 'top'] },
])('above the play button stands $why', ({ banner, is }) => {
  expect([banner?.picture, banner?.logo, banner?.align]).toEqual(is)
})

test('a game without pictures has no banner', () => expect(pick('SNES', [])).toBeNull())
