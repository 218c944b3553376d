// How the victory song goes: who plays hard or softly in which part, and how each chord is spread over the voices.
import { CHORD_CHANGES, TONIC, timeOf } from './victoryScore.mjs'

/**
 * The parts of the song by the bar in which they begin. `force` is how hard everybody plays, `bright` how open the
 * strings sound, in Hz.
 */
// biome-ignore format: a table, a part a row.
const PARTS = [
  { from: 0, force: 0.65, guitar: 'picked', strings: 0.6, bright: 1000 },
  { from: 4, force: 0.75, guitar: 'strummed', strings: 0.5, bright: 1300, bass: 'held', beat: 'stomps' },
  { from: 8, force: 0.65, guitar: 'picked', strings: 0.4, bright: 1100, bass: 'held', beat: 'verse' },
  { from: 12, force: 0.75, guitar: 'strummed', strings: 0.6, bright: 1500, bass: 'driving', beat: 'verse', isSungByAll: true },
  { from: 16, force: 1, guitar: 'strummed', strings: 0.9, bright: 2400, bass: 'driving', beat: 'chorus', isSungByAll: true },
  { from: 24, force: 0.6, guitar: 'picked', strings: 0.5, bright: 1200, bass: 'held', beat: 'stomps' },
  { from: 27, force: 0.7, guitar: 'picked', strings: 0.5, bright: 1300, bass: 'held', beat: 'verse' },
  { from: 31, force: 0.8, guitar: 'strummed', strings: 0.7, bright: 1800, bass: 'driving', beat: 'verse', isSungByAll: true },
  { from: 34, force: 1, guitar: 'strummed', strings: 0.9, bright: 2400, bass: 'driving', beat: 'chorus', isSungByAll: true },
  { from: 42, force: 0.95, guitar: 'strummed', strings: 0.8, bright: 2200, bass: 'driving', beat: 'chorus' },
  { from: 50, force: 0.6, guitar: 'picked', strings: 0.8, bright: 1300, bass: 'held', beat: 'bridge' },
  // With the drum the window turns black, and one chord hangs in the air. With the petals the bells begin.
  { from: 54, force: 0.4, guitar: null, strings: 0.7, bright: 700, beat: 'dark' },
  { from: 55, force: 0.4, guitar: null, strings: 0.7, bright: 700, beat: 'heart' },
  { from: 58, force: 0.6, guitar: 'picked', strings: 0.8, bright: 1100, bass: 'held', beat: 'stomps' },
  { from: 60, force: 0.8, guitar: 'strummed', strings: 1, bright: 1900, bass: 'driving', beat: 'rising' },
  { from: 62, force: 0.9, guitar: null, strings: 1, bright: 2400, beat: 'breath' },
  { from: 63, force: 1.08, guitar: 'strummed', strings: 1.1, bright: 3000, bass: 'driving', beat: 'lastChorus', isSungByAll: true },
  { from: 71, force: 1, guitar: 'strummed', strings: 1, bright: 2600, bass: 'driving', beat: 'lastChorus', isSungByAll: true },
  { from: 75, force: 1, guitar: 'strummed', strings: 1, bright: 2600, bass: 'driving', beat: 'chorus' },
  { from: 78, force: 0.8, guitar: 'picked', strings: 1, bright: 1900, bass: 'held', beat: 'stomps' },
  { from: 79, force: 0.8, guitar: 'picked', strings: 1.1, bright: 2200, bass: 'held', beat: 'roll' },
  { from: 80, force: 1, guitar: 'final', strings: 1.3, bright: 2600, bass: 'held', beat: 'final' },
]
export const partAt = (bar) => PARTS.findLast(({ from }) => from <= bar)

/** Four notes for each chord, each as near as it can be to the one before: so the voices lead on. */
export const voicings = new Map()
let before = [TONIC, TONIC + 4, TONIC + 7, TONIC + 12]
for (const change of CHORD_CHANGES) {
  const notes = []
  for (let note = 50; note < 78; note++) if (change.tones.includes((note - TONIC + 120) % 12)) notes.push(note)
  const choices = notes.slice(0, -3).map((_, at) => notes.slice(at, at + 4))
  const wayOf = (choice) =>
    choice.reduce((sum, note, at) => sum + Math.abs(note - before[at]), 0) + Math.abs(choice[0] - 57) * 0.4
  before = choices.reduce((best, choice) => (wayOf(choice) < wayOf(best) ? choice : best))
  voicings.set(change, before)
}

/** Nobody plays exactly on time. `random` is that of the player. */
export const timeHuman = (random, bar, sixteenth, sec = 0.005) => timeOf(bar, sixteenth) + (random() - 0.5) * 2 * sec
