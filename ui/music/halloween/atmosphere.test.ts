/*
 * Checks which album titles belong to the event and by which rules the bats take off. `animate`
 * only records its calls here, so the flight test moves time from two sides: fake timers release
 * the waiting launches, and calling a recorded `onfinish` lands a bat.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Track } from '../../../common/records'
import { isHalloweenTrack } from '../player/isHalloweenTrack'
import { atmosphereCreate } from './atmosphere'

const ofAlbum = (title: string) => ({ album: { title } }) as Track

test.each([
  [ofAlbum(' Event-Halloween '), true],
  [ofAlbum('event-halloween-2'), false],
  [null, false],
])('%o belongs to the event: %s', (track, isOfEvent) => {
  expect(isHalloweenTrack(track)).toBe(isOfEvent)
})

interface Played {
  part: string
  keyframes: Keyframe[]
  onfinish: (() => void) | null
}
let played: Played[]

// jsdom has no animations: these end when the test says so.
beforeEach(() => {
  played = []
  Element.prototype.animate = function (this: HTMLElement, keyframes) {
    const animation = { part: this.dataset.part ?? '', keyframes: keyframes as Keyframe[], onfinish: null as never }
    // The recorded object is also the one returned, so a handler set on it later can be called
    // from `played`.
    played.push(animation)
    return Object.assign(animation, { cancel: () => undefined, pause: () => undefined, play: () => undefined }) as never
  }
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'animate'))
})

test('at most two bats are in the air, two never fly the same way, and none starts after the music', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const layer = document.createElement('div')
  const parts = ['vectorBat', 'vectorBat', 'drawnBat', 'drawnBat', 'spider', 'ident', 'kicker']
  layer.innerHTML = parts.map((part) => `<i data-part="${part}"></i>`).join('')
  const atmosphere = atmosphereCreate(layer)
  // A flight animates opacity and path separately. Counting only the path, whose first keyframe
  // has a transform, counts each flight once.
  const flights = () => played.filter(({ part, keyframes }) => part.endsWith('Bat') && keyframes[0]!.transform)
  // Rightward flights start left of the window, at a negative x.
  const isRightward = ({ keyframes }: Played) => String(keyframes[0]!.transform).startsWith('translate(-')

  atmosphere.activate()
  vi.advanceTimersByTime(60_000)
  expect(flights()).toHaveLength(2)
  for (let round = 0; round < 10; round++) {
    const [one, other] = flights().slice(-2) as [Played, Played]
    expect(isRightward(one)).not.toBe(isRightward(other))
    one.onfinish!()
    other.onfinish!()
    vi.advanceTimersByTime(5000)
    // Two landings schedule four launches within 4.2 seconds, of which two get through: 4 flights
    // after round 0, 6 after round 1.
    expect(flights()).toHaveLength(2 * (round + 2))
  }
  // This landing leaves launches waiting, which must not fire once the music has stopped.
  flights().at(-1)!.onfinish!()
  atmosphere.deactivate()
  const count = flights().length
  vi.advanceTimersByTime(60_000)
  expect(flights()).toHaveLength(count)
})
