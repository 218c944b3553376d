// The notes of the victory song. Its lines begin where `ui/rewards/show/victoryCues.ts` lights their cards.

export const SONG_SEC = 203
/** The first step of the scale, B flat, as a note of MIDI. */
export const TONIC = 58
const MAJOR = [0, 2, 4, 5, 7, 9, 11]
/** The step 1 is the tonic, 8 the one above it. */
export const noteOf = (step) => TONIC + 12 * Math.floor((step - 1) / 7) + MAJOR[(((step - 1) % 7) + 7) % 7]

/** In bars. */
export const CHORUSES = [16, 34, 63]
export const LAST_CHORUS = 63
/** Four more lines follow the last chorus. */
export const END = 71
export const LAST_BAR = 80

/** Bars and the seconds at which they begin; between these all bars have the same length. */
const BAR_TIMES = [
  [-1, -1.607],
  [0, 0.896],
  // Half a bar to draw breath before the last chorus.
  [62, 156.057],
  [63, 157.36],
  [79, 197.4],
  // The last bar slows down, and its end falls on the flash of the last picture.
  [80, 200.5],
  [90, 230.5],
]

/** `sixteenth` may lie in a bar before or after. */
export function timeOf(bar, sixteenth = 0) {
  const place = bar + sixteenth / 16
  const at = BAR_TIMES.findIndex(([next]) => next > place)
  const [fromBar, fromSec] = BAR_TIMES[at - 1]
  const [toBar, toSec] = BAR_TIMES[at]
  return fromSec + ((place - fromBar) / (toBar - fromBar)) * (toSec - fromSec)
}

/** Half steps above the tonic. */
const CHORDS = {
  I: [0, 4, 7],
  Iadd9: [0, 2, 4, 7],
  ii7: [2, 5, 9, 0],
  iii: [4, 7, 11],
  IV: [5, 9, 0],
  IVmaj7: [5, 9, 0, 4],
  iv: [5, 8, 0],
  V: [7, 11, 2],
  Vsus: [7, 0, 2],
  vi: [9, 0, 4],
}

const CHORUS = ['I', 'V/11', 'vi', 'IV V', 'I/4', 'IV', 'ii7 V', 'vi V I']
/** A bar each. Two chords share it equally, of three the first takes half. `/` names a bass of its own. */
const CHORD_BARS = [
  ...['I', 'I', 'IV', 'V'],
  ...CHORUS.slice(0, 4),
  ...['vi', 'IV', 'I', 'V', 'vi', 'IV', 'ii7', 'Vsus V'],
  ...CHORUS,
  ...['I', 'IV', 'V'],
  ...['vi', 'IV', 'I', 'V', 'ii7', 'IV', 'Vsus V'],
  ...CHORUS,
  ...CHORUS,
  ...['vi', 'iii', 'IV', 'V'],
  ...['Iadd9', 'Iadd9', 'IVmaj7', 'iv'],
  ...['vi', 'IV', 'I/4', 'Vsus', 'V'],
  ...CHORUS,
  ...['IV', 'I/4', 'ii7', 'V'],
  ...['I', 'V/11', 'vi', 'IV', 'iv V', 'I'],
]

/** The chords of the song with the bar and the sixteenths in which they sound. */
export const CHORD_CHANGES = CHORD_BARS.flatMap((names, bar) => {
  const chords = names.split(' ')
  const lengths = { 1: [16], 2: [8, 8], 3: [8, 4, 4] }[chords.length]
  return chords.map((chord, at) => {
    const [name, bass] = chord.split('/')
    const from = lengths.slice(0, at).reduce((sum, length) => sum + length, 0)
    return { bar, from, length: lengths[at], tones: CHORDS[name], bass: Number(bass ?? CHORDS[name][0]) }
  })
})
export const chordAt = (bar, sixteenth) => {
  const place = bar * 16 + sixteenth
  return CHORD_CHANGES.findLast((change) => change.bar * 16 + change.from <= place)
}

// Each syllable as it sounds, the step of the scale on which it is sung, and its sixteenths unless it has only one.
const CHORUS_LINES = [
  'ap 3 2, wi 5 2, go 8 4, no 8 2, lu 7, kin 6, daun 5 4',
  'o 7 2, va 7, da 6, ruf 5 2, tops 6 2, o 5, da 3, taun 2 6',
  'siks 3 2, smol 6 2, hats 8 3, an 8, wan 7 2, laud 5 2, dam 6 4',
  'tel 6 2, da 6, maun 8 3, ten 6 2, dat 5, wi 4, kam 5 6',
  'fol 8 2, daun 5 2, twais 3 4, get 4, ap 5, fri 6 2, taims 8 4',
  'i 8 2, ven 8, stam 9 3, bels 8 2, lan 6, tu 5, raim 6 6',
  'pas 6 2, da 6, rop 8 3, an 8 2, pas 7 2, it 8 2, on 9 4',
  'haf 10 2, past 9 2, nait 8 3, is 8, ni 9 2, li 7 2, don 8 4',
]
const chorusAt = (bar) => CHORUS_LINES.map((notes, at) => [bar + at, 0, notes])

/** The bar and the sixteenth in which a line begins. */
const LINES = [
  [1, 4, 'wan 5 2, mo 5, koin 6 2, bi 5, fo 3 2, da 2, san 3 2, rais 2'],
  [2, 0, 'des 4 2, a 4, la 6 3, da 5 2, in 4, da 5, ren 6 3, fol 4 3'],
  [3, 0, 'ai 2 2, wos 3, lost 5 3, bai 3 2, haf 2, past 1, ten 2 6, en 1 8'],
  [8, 0, 'bo 3, rod 3, buts 6 3, bi 6, nif 5 2, a 3, pe 5 2, pa 5, mun 6 4'],
  [9, 0, 'a 5, lan 6 3, tan 5 2, ful 4 2, o 4, fai 5 3, flais 6 4'],
  [10, 0, 'a 5, song 5 3, ai 3 2, wi 2 2, sold 1, aut 2 2, o 2, tun 3 4'],
  [11, 0, 'kaunt 2 2, da 2, stons 5 3, an 5 2, not 4 2, da 3, sa 2 3, mits 2 2'],
  [12, 0, 'kip 3 2, da 3, map 6 3, in 6, said 5 2, yo 5, hat 6 6'],
  [13, 0, 'ask 6 2, da 6, wind 8 3, it 8, has 8 2, no 9 2, an 8 3, sa 6 2'],
  [14, 0, 'laf 6 3, a 6, ni 8 2, we 9 10, an 8 2, dat 9 4, is 8 2, dat 7 8'],
  ...chorusAt(CHORUSES[0]),
  [26, 12, 'yu 3 2, fot 3, de 5, kem 6 2, aut 6 2, o 5, a 5, hat 3 6'],
  [27, 12, 'a 3 2, spi 4, nin 5, wil 6 4, a 5, rol 4 3, o 3, dais 4 3'],
  [28, 12, 'bat 3, ev 3 2, ri 2, nem 3 3, wos 3, hamd 5 3, fo 5, yu 3 4'],
  [29, 12, 'an 2, yu 3 2, hav 4, sang 5 3, dem 5, mo 7 3, dan 5, twais 5 4'],
  [30, 12, 'sam 5 2, bo 6, di 7, left 8 3, da 8, skai 9 4, a 8 2, ja 6 8'],
  [32, 4, 'lin 6 2, in 8 6, an 6 2, hi 8 2, hau 8 2, ni 9 4, yu 8 2, a 7 8'],
  ...chorusAt(CHORUSES[1]),
  [49, 10, 'sno 3 2, on 3 2, mai 3 2, sliv 6 2, an 6, a 6, sta 5 4, in 5, mai 5, shu 3 4'],
  [50, 14, 'da 2 2, klok 5 2, had 5, no 5, ma 3 2, si 3, an 3, nai 2 2, da 2, had 2, yu 3 2'],
  [51, 14, 'da 3 2, last 4 2, step 4, is 4, kwai 6 2, et 6, da 6, sa 8 2, mit 8, is 8, smol 6 2'],
  [52, 14, 'an 6 2, de 7 2, is 7, yo 7, nem 8 2, at 8, da 8, top 9 2, o 9, it 9, ol 10 10'],
  ...chorusAt(LAST_CHORUS),
  [END, 0, 'so 6, ring 8 3, ev 8, ri 8, bel 8 3, in 7, da 6, va 8 2, li 7, bi 6, lo 6 2'],
  [END + 1, 0, 'da 5, nems 8 3, wa 8, a 7, song 8 3, an 6, nau 5 2, yu 3, no 5 3'],
  [END + 2, 0, 'na 4 2, fin 5, wos 6, ran 8 3, dam 8, an 6, na 9 2, fin 8, went 6, rong 6 3'],
  [END + 3, 0, 'yu 7, klaimd 9 2, a 8, hol 9 2, maun 10, ten 9, bai 8, sin 9 2, in 8, a 7, song 8 19'],
]

/** A melody in the notation above. */
export function notesRead(bar, from, text) {
  let sixteenth = from
  return text.split(', ').map((word) => {
    const [syllable, step, length = 1] = word.split(' ')
    const note = { syllable, step: Number(step), bar, sixteenth, length: Number(length) }
    sixteenth += note.length
    return note
  })
}
export const SUNG_LINES = LINES.map(([bar, from, text]) => notesRead(bar, from, text))
/** The melody of the chorus without its words, for other instruments. */
export const hookAt = (bar, lines = 4) => CHORUS_LINES.slice(0, lines).map((text, at) => notesRead(bar + at, 0, text))

const SOLO_LINES = [
  '- 5 2, - 8 2, - 10 4, - 9 2, - 8 2, - 9 4',
  '- 9 2, - 7 2, - 5 4, - 6 2, - 7 2, - 9 4',
  '- 10 4, - 8 2, - 6 2, - 8 4, - 10 4',
  '- 11 2, - 10 2, - 8 4, - 9 2, - 8 2, - 7 4',
  '- 8 2, - 10 2, - 12 4, - 10 2, - 8 2, - 5 4',
  '- 6 2, - 8 2, - 11 4, - 10 2, - 8 2, - 6 4',
  '- 9 2, - 8 2, - 6 2, - 8 2, - 9 2, - 11 2, - 9 4',
  '- 10 4, - 8 4, - 7 4, - 8 4',
]
/** What the fiddle plays while the board is shown. */
export const SOLO = SOLO_LINES.map((text, at) => notesRead(42 + at, 0, text))
