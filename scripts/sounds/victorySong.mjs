// The victory song: all of its tracks, mixed.
import { echoCreate, loudnessGet, masterFinish, roomCreate, trackMix } from './mixing.mjs'
import { decibels, trackCreate } from './synth.mjs'
import { bassLinePlay, bellsPlay, drumsPlay, guitarPlay, stringsPlay, windBlow } from './victoryBand.mjs'
import { choirSing, fiddlePlay, leadSing, othersSing, whistlePlay } from './victoryMelodies.mjs'
import { SONG_SEC, timeOf } from './victoryScore.mjs'

/** The loudness of each track in LUFS before all are mixed, and how much of it goes into the room and the echo. */
const TRACKS = [
  { play: leadSing, lufs: -20, room: 0.16, echo: 0.14 },
  { play: othersSing, lufs: -23, room: 0.3 },
  { play: choirSing, lufs: -29.5, room: 0.5 },
  { play: (track) => guitarPlay(track, -0.6), lufs: -24.5, room: 0.12 },
  { play: (track) => guitarPlay(track, 0.6), lufs: -24.5, room: 0.12 },
  { play: bassLinePlay, lufs: -24, room: 0 },
  { play: stringsPlay, lufs: -27, room: 0.35 },
  { play: drumsPlay, lufs: -20.5, room: 0.12 },
  { play: whistlePlay, lufs: -23, room: 0.35, echo: 0.25 },
  { play: fiddlePlay, lufs: -22, room: 0.3, echo: 0.12 },
  { play: bellsPlay, lufs: -27, room: 0.4, echo: 0.2 },
  { play: windBlow, lufs: -40, room: 0.2 },
]

export function victorySongCreate() {
  const song = trackCreate(SONG_SEC)
  const roomSend = trackCreate(SONG_SEC)
  const echoSend = trackCreate(SONG_SEC)
  for (const { play, lufs, room, echo = 0 } of TRACKS) {
    const track = trackCreate(SONG_SEC)
    play(track)
    const gain = decibels(lufs - loudnessGet(track))
    trackMix(song, track, gain)
    trackMix(roomSend, track, gain * room)
    if (echo) trackMix(echoSend, track, gain * echo)
  }
  // Three sixteenths, so that the answers fall between the beats.
  trackMix(song, echoCreate(echoSend, timeOf(1, 3) - timeOf(1)), 1)
  trackMix(song, roomCreate(roomSend), 1)
  masterFinish(song, { lufs: -17, fadeSec: 0.8 })
  return song
}
