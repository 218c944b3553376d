import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { GameAsset } from '../../../common/records'
import { getYouTubeEmbedUrl, getYouTubeThumbnail } from '../../game/media/videoSite'
import { PlaylistProvider, usePlaylist } from '../../music/player/PlaylistProvider'
import { AppSettingsProvider } from '../../state/preferences/AppSettingsProvider'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { MediaCarousel } from './MediaCarousel'

let core: IpcStandIn
let settings: Record<string, unknown>
let musicToggle: () => void

const asset = (type: string, id: string, url = `https://media.example/${id}`) =>
  ({ id, type, url, urlThumb: null, primary: true }) as GameAsset
/**
 * The cover gets no slide of its own: with the trailer in front, the first test finds three
 * thumbnails for four assets.
 */
const pictures = [
  asset('SCREENSHOT_GAMEPLAY', 'scene'),
  asset('COVER', 'cover'),
  asset('SCREENSHOT_GAME_TITLE', 'title'),
]
/**
 * The id becomes the end of the default URL, so this trailer is an .mp4 file and is shown in a
 * `video` element.
 */
const withTrailer = [...pictures, asset('VIDEO_TRAILER', 'film.mp4')]

function Music() {
  musicToggle = usePlaylist((player) => player.playerControlsToggle)
  return null
}

async function carouselOpen(assets: GameAsset[]) {
  // A function, so that `coverSet` can render the same tree with another `isCovered`; React then
  // updates the mounted carousel and keeps its state.
  const page = (isCovered = false) => (
    <MemoryRouter>
      <AppSettingsProvider>
        <PlaylistProvider>
          <Music />
          <MediaCarousel assets={assets} isCovered={isCovered} />
        </PlaylistProvider>
      </AppSettingsProvider>
    </MemoryRouter>
  )
  const { rerender } = render(page())
  await waitFor(() => expect(core.callsOf('apiLocalStorage', 'get')).toHaveLength(1))
  // The wait above shows only that the settings were asked for. This empty `act` lets the answer
  // arrive and its state updates be applied before a test goes on.
  await act(async () => undefined)
  return { coverSet: (isCovered: boolean) => rerender(page(isCovered)) }
}
const video = () => document.querySelector('video')!
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

beforeEach(() => {
  settings = { steamCarouselVideoVolume: 0.8, serverPort: 4444 }
  // A simulated page has no top layer.
  HTMLElement.prototype.showPopover ??= () => undefined
  core = ipcStandIn({
    apiBase: { computerNameGet: () => 'den' },
    apiLocalStorage: {
      get: () => settings,
      // Replaces the settings as a whole, so a write that left out `serverPort` would lose it, and
      // the volume test would fail.
      set: (_, value) => {
        settings = value as Record<string, unknown>
      },
    },
    'is-full-screen': () => false,
  })
})

test('the trailer comes first and starts; round the end it waits for the player', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play')
  await carouselOpen(withTrailer)
  expect(screen.getAllByRole('button', { name: /^View/ }).map((thumb) => thumb.getAttribute('aria-label'))).toEqual([
    'View trailer 1',
    'View screenshot 2',
    'View title screen 3',
  ])
  expect(play).toHaveBeenCalled()
  // From index 0 this goes to (0 - 1 + 3) % 3 = 2, the title screen. The next step then leads from
  // the last slide to the first, a move that turns autoplay off.
  await press('Previous media')
  expect(document.querySelector('.media-view .media-fitted')?.getAttribute('alt')).toBe('title screen 3')
  play.mockClear()
  await press('Next media')
  expect(video()).toBeTruthy()
  expect(play).not.toHaveBeenCalled()
})

test('a trailer gives way to music, and one drag of the volume is one stored setting', async () => {
  await carouselOpen(withTrailer)
  expect(video()).toMatchObject({ volume: 0.8, muted: false })
  act(() => musicToggle())
  expect(video()).toMatchObject({ volume: 0, muted: true })
  act(() => musicToggle())

  await userEvent.hover(screen.getByRole('button', { name: 'Mute trailer' }))
  const slider = screen.getByRole('slider', { name: 'Trailer volume' })
  // Three changes with no wait between them: the video follows at once to 0.4, while 0.6 and 0.5
  // are never stored, hence the single `set` below.
  for (const value of ['0.6', '0.5', '0.4']) fireEvent.change(slider, { target: { value } })
  expect(video().volume).toBe(0.4)
  await waitFor(() => expect(settings).toMatchObject({ steamCarouselVideoVolume: 0.4, serverPort: 4444 }))
  expect(core.callsOf('apiLocalStorage', 'set')).toHaveLength(1)
})

test('a trailer waits behind a dialog and goes on afterwards', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play')
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  const { coverSet } = await carouselOpen(withTrailer)
  play.mockClear()
  pause.mockClear()
  coverSet(true)
  expect(pause).toHaveBeenCalled()
  expect(play).not.toHaveBeenCalled()
  coverSet(false)
  expect(play).toHaveBeenCalled()
})

test('a trailer that cannot be loaded says so, and has no controls', async () => {
  await carouselOpen(withTrailer)
  // The simulated page loads no media, so the failure has to be sent by hand.
  fireEvent.error(video())
  screen.getByText('This trailer cannot be loaded')
  expect([video(), screen.queryByRole('button', { name: 'Play trailer' })]).toEqual([null, null])
})

test('theater mode keeps the very element that plays', async () => {
  await carouselOpen(withTrailer)
  const shown = video()
  await press('Enable theater mode')
  // `toBe` compares identity: a remounted element would look the same but begin its film again.
  expect(video()).toBe(shown)
  // The simulated page hides what would be lifted out of it.
  await userEvent.click(screen.getByRole('button', { name: 'Exit theater mode', hidden: true }))
  screen.getByRole('button', { name: 'Enable theater mode' })
  expect(video()).toBe(shown)
})

test.each([
  ['https://www.youtube.com/watch?v=a-B_1&list=9', 'a-B_1'],
  ['https://youtu.be/a-B_1?t=4', 'a-B_1'],
])('the video of %s is shown by the local page', (url, id) => {
  expect(getYouTubeEmbedUrl(url, 'http://localhost:1')).toBe(`http://localhost:1/youtube-embed?v=${id}`)
  expect(getYouTubeThumbnail(url)).toBe(`https://pictures.example/vi/${id}/mqdefault.jpg`)
})

test.each(['running', 'error'] as const)('a film of the video site, while the local server is "%s"', async (status) => {
  core.answersAdd({
    apiExpressServer: {
      serverStatusGet: () => ({ status, message: '' }),
      staticBaseGet: () => 'http://localhost:1',
    },
  })
  await carouselOpen([...pictures, asset('VIDEO_TRAILER', 'film', 'https://www.youtube.com/watch?v=a1')])
  const frame = document.querySelector('iframe')
  // With no local server there is no frame, and the first picture, 'scene', takes its place.
  if (status === 'running') expect(frame?.getAttribute('sandbox')).toMatch(/^allow-scripts /)
  else expect([frame, document.querySelector('.media-fitted')?.getAttribute('src')]).toEqual([null, pictures[0]!.url])
})
