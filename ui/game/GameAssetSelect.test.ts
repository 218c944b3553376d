/*
 * Checks which address each surface gets for a game, with records that hold only the fields a case
 * needs. The addresses are short words, so that a result tells which field or asset won. The
 * functions under test are pure, so the tests share constants but no state, and their order does
 * not matter.
 */
import { expect, test } from 'vitest'
import type { Game, GameAsset, UserGame } from '../../common/records'
import {
  bannerOverlayLogoUrl,
  gameBannerCandidates,
  gameCoverUrl,
  gamePortraitCoverUrl,
  pickHeroAsset,
  pickLandscapeAsset,
  userGameBackgroundUrl,
  userGameCoverUrl,
  withCacheBust,
} from './GameAssetSelect'

const asset = (type: string, url: string, more: Partial<GameAsset> = {}) => ({ type, url, ...more }) as GameAsset
const game = (fields: Partial<Game>) => fields as Game
const userGame = (own: Partial<UserGame>, fields: Partial<Game>) => ({ ...own, game: game(fields) }) as UserGame

const portrait = { width: 600, height: 900 }
/**
 * Artwork counts as a cover only with this source type and only for the PC system; otherwise the
 * choice goes on to the screenshot, title and logo addresses.
 */
const library = asset('ARTWORK', 'library', { sourceAssetType: 'library' })

// After the name and the fields come two expected results: first the card's cover, then the
// portrait for large surfaces. They differ where cards prefer the thumbnail and large surfaces the
// full size, or where a portrait field or asset exists that cards do not consult.
test.each<[string, Partial<Game>, cover: string | null, portrait: string | null]>([
  ['the portrait', { urlFrontCoverPortrait: 'p', urlFrontCover: 'f', assets: [asset('FRONT_COVER', 'a')] }, 'p', 'p'],
  ['a portrait over its background', { urlFrontCover: 'f', urlFrontCoverBgPortrait: 'bg' }, 'f', 'bg'],
  ['a thumbnail, or full size', { assets: [asset('FRONT_COVER', 'full', { urlThumb: 'thumb' })] }, 'thumb', 'full'],
  ['a thumbnail alone', { assets: [asset('FRONT_COVER', '', { urlThumb: 'thumb' })] }, 'thumb', 'thumb'],
  [
    'nothing in place of a cover without address',
    { assets: [asset('FRONT_COVER', '')], urlScreenshot: 's' },
    null,
    null,
  ],
  ['a cover before its fan art', { assets: [asset('FRONT_COVER_FANART', 'fan'), asset('FRONT_COVER', 'c')] }, 'c', 'c'],
  ['library artwork of a PC game', { systemCode: 'PC', assets: [library], urlLogo: 'l' }, 'library', 'library'],
  ['no library artwork of another game', { systemCode: 'NES', assets: [library], urlLogo: 'l' }, 'l', 'l'],
  [
    'the main portrait asset',
    { assets: [asset('FRONT_COVER_PORTRAIT', '1'), asset('FRONT_COVER_PORTRAIT', '2', { primary: true })] },
    null,
    '2',
  ],
])('a cover is %s', (_, fields, cover, portraitCover) => {
  expect(gameCoverUrl(game(fields))).toBe(cover)
  expect(gamePortraitCoverUrl(game(fields))).toBe(portraitCover)
})

test("the player's own pictures go first", () => {
  // The player's address comes back trimmed, while the catalogue's in the next case keeps its
  // space: trimming serves only the comparison there.
  expect(userGameCoverUrl(userGame({ urlFrontCoverPortrait: ' own ' }, { urlFrontCover: 'f' }))).toBe('own')
  // A picture that equals the catalogue's does not count as the player's choice.
  expect(userGameCoverUrl(userGame({ urlFrontCoverPortrait: 'p ' }, { urlFrontCoverPortrait: ' p' }))).toBe(' p')
  // Backgrounds are not compared with the catalogue's, so an equal address still counts as the
  // player's.
  expect(userGameBackgroundUrl(userGame({ urlBackground: ' own ' }, { urlBackground: 'own' }))).toBe('own')
  // Without a game in the record there is no picture at all, even if the player has set one.
  expect(userGameCoverUrl({ urlFrontCoverPortrait: 'own' } as UserGame)).toBeNull()
})

test('wide surfaces take wide pictures, the main one first, and trust those of unknown size', () => {
  const wide = { width: 900, height: 600 }
  // At 600 by 900 this hero is upright and is passed over, so the choice moves on to the
  // backgrounds and takes the primary one.
  const hero = asset('HERO', 'hero', portrait)
  const backgrounds = [asset('BACKGROUND', '1', wide), asset('BACKGROUND', '2', { ...wide, primary: true })]
  expect(pickHeroAsset([hero, ...backgrounds])?.url).toBe('2')
  expect(pickHeroAsset([asset('HERO', 'hero'), ...backgrounds])?.url).toBe('hero')
  // Shape is filtered before the primary mark is looked at, so an upright primary loses to a wide
  // ordinary picture.
  const upright = asset('BACKGROUND', '3', { ...portrait, primary: true })
  expect(pickLandscapeAsset([backgrounds[0]!, upright], 'BACKGROUND')?.url).toBe('1')
})

test('a banner is tried in full size before its thumbnail', () => {
  // The `/thumb/` part and the ending are removed and the query is put back, which gives the JPEG
  // and PNG guesses before the address itself. The title and header are equal once trimmed, so `t`
  // appears once.
  const url = 'https://m.example/thumb/abc.webp?x=1'
  expect(gameBannerCandidates(game({ urlHero: url, urlTitle: ' t ', urlHeader: 't' }))).toEqual([
    'https://m.example/abc.jpg?x=1',
    'https://m.example/abc.png?x=1',
    url,
    't',
  ])
  // An asset with an address is the sole candidate; the address fields are then not tried.
  expect(gameBannerCandidates(game({ urlHero: url, assets: [asset('HEADER', ' h ')] }))).toEqual(['h'])
  expect(gameBannerCandidates(undefined)).toEqual([])
})

test('no logo lies over a title screen', () => {
  const logo = { urlLogo: 'own' }
  expect(bannerOverlayLogoUrl(userGame(logo, { urlLogo: 'l', assets: [asset('HERO', 'h')] }))).toBe('own')
  expect(bannerOverlayLogoUrl(userGame(logo, { assets: [asset('SCREENSHOT_GAME_TITLE', 's')] }))).toBeNull()
  // Without a wide asset the first address field decides: the title alone makes a title screen,
  // but a hero address comes before it and lets the logo show.
  expect(bannerOverlayLogoUrl(userGame(logo, { urlTitle: 't' }))).toBeNull()
  expect(bannerOverlayLogoUrl(userGame(logo, { urlTitle: 't', urlHero: 'h' }))).toBe('own')
})

// An absolute address is parsed, so an old `_v` is replaced; a relative one gets the parameter
// appended with `&` or `?`. Data addresses and a version of 0 leave the text as it is, and null
// becomes an empty string.
test.each([
  ['cover.png?a=1', 3, 'cover.png?a=1&_v=3'],
  [' cover.png ', 'x', 'cover.png?_v=x'],
  ['https://m.example/c.png?_v=2', 3, 'https://m.example/c.png?_v=3'],
  ['data:image/png;base64,AA', 3, 'data:image/png;base64,AA'],
  ['cover.png', 0, 'cover.png'],
  [null, 3, ''],
])('%s in version %s is %s', (url, version, result) => {
  expect(withCacheBust(url, version)).toBe(result)
})
