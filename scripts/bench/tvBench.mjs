/*
 * Counts the frames missed while a held gamepad direction walks through the TV mode, and compares
 * them with a bare page that repeats the same movement. The program goes first: padPlug puts in a
 * gamepad, a radio station is started, and walkRecord holds the buttons while it notes the
 * pictures' places and each frame's scrolling. After the program has stopped, picturesPlace
 * rebuilds each scene in the bare page and picturesMove replays it. The functions that run in a
 * page see only their arguments and what that page holds, such as window.buttonHold.
 */
import { setTimeout as delay } from 'node:timers/promises'
import { signedInFolderCreate } from './benchService.mjs'
import { framesMissed, missedCompare } from './framesMissed.mjs'
import { barePageServe, GAMES, libraryStart, SYSTEM } from './gridBench.mjs'
import { bareBrowserOpen, programOpen, windowPlaceGet, windowPlaceSet } from './pageOpen.mjs'

const PLAYER = 'dev-player'
/**
 * Indexes into the buttons of a gamepad with the `standard` mapping, where 13 and 15 are down and
 * right on the directional pad.
 */
const BUTTONS = { A: 0, B: 1, down: 13, right: 15 }
const STATION_HREF = '/bigPicture?view=dashboard&zone=dashboard&ds=musicRadioStations&dsi=0'
/**
 * Both walks hold buttons for 20 seconds: the dashboard's takes 5 × (3900 + 100) ms, each time
 * along a row and then down with a short press.
 */
const WALKS = [
  {
    name: `a system of ${GAMES} games`,
    href: `/bigPicture?code=${SYSTEM.code}&zone=games&gi=0`,
    scroller: '.bp-grid',
    holds: [{ button: BUTTONS.down, milliseconds: 20_000 }],
  },
  {
    name: "the dashboard's rows",
    href: '/bigPicture?view=dashboard&zone=dashboard&ds=recentlyPlayed&dsi=0',
    scroller: '.bp-dashboard',
    holds: Array.from({ length: 5 }, () => [
      { button: BUTTONS.right, milliseconds: 3900 },
      { button: BUTTONS.down, milliseconds: 100 },
    ]).flat(),
  },
]

/** In the program: a made-up gamepad. */
function padPlug() {
  // All 17 places share this one object, so a press must replace its place in the list and never
  // change the object itself.
  const released = { pressed: false, touched: false, value: 0 }
  const buttons = Array.from({ length: 17 }, () => released)
  const pad = {
    id: 'Gamepad',
    index: 0,
    connected: true,
    mapping: 'standard',
    timestamp: 1,
    axes: [0, 0, 0, 0],
    buttons,
  }
  navigator.getGamepads = () => [pad]
  // The page counts as focused even while another window is in front.
  document.hasFocus = () => true
  // The browser's own event takes no made-up pad.
  window.GamepadEvent = class extends Event {}
  dispatchEvent(Object.assign(new GamepadEvent('gamepadconnected'), { gamepad: pad }))
  window.buttonHold = async (button, milliseconds) => {
    const set = (pressed) => {
      // `with` answers a new list, so one that was read earlier keeps its old state.
      pad.buttons = pad.buttons.with(button, { pressed, touched: pressed, value: Number(pressed) })
      pad.timestamp = performance.now()
    }
    set(true)
    await new Promise((resolve) => setTimeout(resolve, milliseconds))
    set(false)
    // Leaves a frame in which the button is up. Otherwise the next hold could begin before code
    // that reads the pad once per frame has noticed the release.
    await new Promise(requestAnimationFrame)
  }
}

/** In the program: another page, without loading it anew, so that the music plays on. */
function pageGo(href) {
  // pushState fires no `popstate` of its own, so the next line sends one for whatever listens to
  // it.
  history.pushState(null, '', href)
  dispatchEvent(new PopStateEvent('popstate'))
}

/** In the program: holds the buttons, and answers all pictures that came by and how they moved. */
async function walkRecord({ scroller: selector, holds, milliseconds }) {
  const scroller = document.querySelector(selector)
  const tracks = [...scroller.querySelectorAll('.bp-row-track')]
  const placeOf = (element) => {
    const { left, top, width, height } = element.getBoundingClientRect()
    return { left, top, width, height }
  }
  const outer = placeOf(scroller)
  const trackPlaces = tracks.map((track) => {
    const place = placeOf(track)
    // The top is counted from the start of the scrolled content: a row at 500 on the screen, in a
    // scroller at 100 that has scrolled by 200, lies at 600.
    return { ...place, left: outer.left, top: place.top - outer.top + scroller.scrollTop }
  })
  // Keyed by the element, so a picture is measured once, when it is first seen with a source.
  const pictures = new Map()
  const picturesNote = () => {
    for (const image of scroller.querySelectorAll('img')) {
      if (!image.src || pictures.has(image)) continue
      // A picture outside any row gets -1, and picturesPlace then puts it straight into the
      // scroller.
      const track = tracks.indexOf(image.closest('.bp-row-track'))
      const place = placeOf(image)
      // A row's measured place includes its current shift, so subtracting it gives the place
      // within the row: a picture at 900 in a row at -300 lies at 1200.
      const origin = track < 0 ? { left: 0, top: outer.top - scroller.scrollTop } : placeOf(tracks[track])
      pictures.set(image, {
        ...place,
        left: place.left - origin.left,
        top: place.top - origin.top,
        track,
        url: image.src,
      })
    }
  }
  const moves = []
  const startedAt = performance.now()
  // Not awaited here, so that the buttons are held while the loop below records.
  const walk = (async () => {
    for (const { button, milliseconds } of holds) await window.buttonHold(button, milliseconds)
  })()
  for (let now = startedAt; now - startedAt < milliseconds; now = performance.now()) {
    picturesNote()
    // The style names the shift that a row is heading for, not where it is midway. The transition
    // in picturesPlace supplies the way there.
    moves.push({ at: now - startedAt, top: scroller.scrollTop, shifts: tracks.map(({ style }) => style.transform) })
    await new Promise(requestAnimationFrame)
  }
  // Each hold adds a frame after its release, so the holds can outlast the loop. No button may
  // still be down when the next walk starts.
  await walk
  return { outer, trackPlaces, pictures: [...pictures.values()], height: scroller.scrollHeight, moves }
}

/** In the bare page: shows the pictures at their places. */
function picturesPlace({ outer, trackPlaces, pictures, height }) {
  const scroller = document.querySelector('#scroller')
  const placed = (element, parent, place, style = '') => {
    const lengths = ['left', 'top', 'width', 'height'].map((side) => `${side}:${place[side]}px`)
    element.style.cssText = `position:absolute;${lengths.join(';')};${style}`
    return parent.appendChild(element)
  }
  document.documentElement.style.overflow = 'hidden'
  scroller.textContent = ''
  scroller.style.cssText = `position:absolute;overflow:hidden;left:${outer.left}px;top:${outer.top}px;width:${outer.width}px;height:${outer.height}px`
  // An element one pixel wide and as high as the content lets the bare page scroll as far as the
  // program did, wherever its pictures end.
  placed(document.createElement('div'), scroller, { left: 0, top: 0, width: 1, height })
  const shifting = 'will-change:transform;transition:transform 500ms ease-out'
  const tracks = trackPlaces.map((place) => placed(document.createElement('div'), scroller, place, shifting))
  for (const tracked of tracks) tracked.className = 'track'
  for (const { url, track, ...place } of pictures) {
    const image = placed(new Image(), tracks[track] ?? scroller, place, 'object-fit:cover')
    // Must be set before `src`, which would otherwise start loading the picture at once.
    image.loading = 'lazy'
    image.src = url
  }
}

/** In the bare page: moves them as the program did. */
async function picturesMove({ moves, milliseconds }) {
  const scroller = document.querySelector('#scroller')
  const tracks = [...document.querySelectorAll('.track')]
  const startedAt = performance.now()
  let next = 0
  for (let now = startedAt; now - startedAt < milliseconds; now = performance.now()) {
    // Goes on to the latest move that is due: with moves at 0, 16 and 33 ms, 20 ms shows the
    // second. After a slow frame it skips moves instead of falling behind, and past the end it
    // stays at the last.
    while (moves[next + 1]?.at <= now - startedAt) next++
    scroller.scrollTop = moves[next].top
    for (const [number, track] of tracks.entries()) track.style.transform = moves[next].shifts[number]
    await new Promise(requestAnimationFrame)
  }
}

/** A held direction in the TV mode, a station playing, beside a bare page that moves the same pictures. */
export async function tvBench() {
  const serviceUrl = await libraryStart()
  const { address, server } = await barePageServe()
  const program = await programOpen({
    userDataFolder: signedInFolderCreate(PLAYER),
    environment: { VANTOR_SERVICE_URL: serviceUrl },
  })
  await program.page.goto(`https://vantor.localhost${STATION_HREF}`)
  await program.page.locator('[data-section=musicRadioStations] img').first().waitFor({ state: 'attached' })
  // Plugged in after the page has loaded, since another load would drop it. From here on pageGo
  // changes pages without one.
  await program.page.evaluate(padPlug)
  await delay(4000)
  await program.page.evaluate((button) => window.buttonHold(button, 100), BUTTONS.A)
  await delay(2000)
  // The station has opened the music player.
  await program.page.evaluate((button) => window.buttonHold(button, 100), BUTTONS.B)
  const walks = []
  for (const { name, href, scroller, holds } of WALKS) {
    await program.page.evaluate(pageGo, href)
    await program.page.locator(`${scroller} img`).first().waitFor({ state: 'attached' })
    await delay(3000)
    const milliseconds = holds.reduce((sum, hold) => sum + hold.milliseconds, 0)
    const value = { scroller, holds }
    const { missed, result } = await framesMissed({ page: program.page, milliseconds, move: walkRecord, value })
    walks.push({ name, milliseconds, missed, ...result })
  }
  // The recorded places are pixels of this window, so the bare browser's window is put at the same
  // place.
  const windowPlace = await windowPlaceGet(program.page)
  // Stopped before the bare browser opens, so that the two do not compete for the computer.
  await program.stop()

  const bare = await bareBrowserOpen(address)
  await windowPlaceSet(bare.page, windowPlace)
  // What remains in `scene` is what picturesPlace needs. The moves go separately to the part that
  // is measured.
  for (const { name, milliseconds, missed, moves, ...scene } of walks) {
    await bare.page.evaluate(picturesPlace, scene)
    await delay(3000)
    const still = await framesMissed({ page: bare.page, milliseconds, move: picturesMove, value: { moves } })
    const compared = missedCompare({ program: missed, bare: still.missed })
    console.log(`Frames missed while a held direction walks through ${name} on the television: ${compared}`)
  }
  await bare.stop()
  server.close()
}
