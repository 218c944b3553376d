// What is sung in the victory show, and the cards on which it is read.
import type { summitTrialsSetTitles } from '../../../common/challenges/summitTrials'

type SetTitle = (typeof summitTrialsSetTitles)[number]
/** A line, and the sets whose titles come from it. */
type LineRow = readonly [line: string, ...setTitles: SetTitle[]]

const CHORUS: LineRow[] = [
  ['Up we go, no looking down.', 'Up We Go', 'No Looking Down'],
  ['Over the rooftops of the town.', 'Over the Rooftops'],
  ['Six small hearts and one loud drum.', 'Six Small Hearts', 'One Loud Drum'],
  ['Tell the mountain that we come.', 'Tell the Mountain'],
  ['Fall down twice, get up three times.', 'Fall Down Twice', 'Get Up Three Times'],
  ['Even stumbles learn to rhyme.', 'Stumbles That Rhyme'],
  ['Pass the rope and pass it on.', 'Pass the Rope'],
  ['Half past night is nearly dawn.', 'Half Past Night', 'Nearly Dawn'],
]
const chorusAgain = CHORUS.map(([line]): LineRow => [line])

/** By their places in the song: verses, choruses, the lines before the second chorus, the bridge, the end. */
const SECTIONS: Record<string, LineRow[]> = {
  v1: [
    ['One more coin before the sunrise.', 'One More Coin'],
    ['And the kettle sings again.', 'Kettle Song'],
    ["There's a ladder in the rainfall.", 'Ladder in the Rain'],
    ['I was lost by half past ten.', 'Lost by Ten'],
    ['Borrowed boots beneath a paper moon.', 'Borrowed Boots', 'Paper Moon'],
    ['A lantern full of fireflies.', 'Lantern of Fireflies'],
    ['A song I whistled out of tune.', 'Whistled Out of Tune'],
    ['Count the stones and not the summits.', 'Count the Stones'],
    ['Keep the map inside your hat.', 'Map in My Hat'],
    ['Ask the wind, it has no answer.', "The Wind's Answer"],
    ['Laugh anyway, and that is that.', 'Laugh Anyway'],
  ],
  c1: CHORUS,
  v2: [
    ['You thought they came out of a hat,'],
    ['a spinning wheel, a roll of dice.'],
    ['But every name was hummed for you,'],
    ['and you have sung them more than twice.'],
  ],
  pc: [['Somebody left the sky ajar.', 'Sky Ajar'], ['Lean in, and hear how near you are.']],
  c2: chorusAgain,
  br: [
    ['Snow on my sleeve and a star in my shoe.', 'Snow on My Sleeve', 'Star in My Shoe'],
    ['The clock had no mercy, and neither had you.'],
    ['The last step is quiet, the summit is small,'],
    ['and there is your name at the top of it all.'],
  ],
  c3: chorusAgain,
  out: [
    ['So ring every bell in the valley below.'],
    ['The names were a song, and now you know.'],
    ['Nothing was random, and nothing went wrong:'],
    ['you climbed a whole mountain by singing a song.'],
  ],
}

interface VictorySongLine {
  key: string
  line: string
  setTitles: SetTitle[]
}

export const VICTORY_SONG_LINES: VictorySongLine[] = Object.entries(SECTIONS).flatMap(([section, rows]) =>
  rows.map(([line, ...setTitles], at) => ({ key: `${section}-${String(at + 1).padStart(2, '0')}`, line, setTitles })),
)

/** The lines that have a card of their own, by key: those that name no set and are sung only once. */
export const VICTORY_LYRIC_LINES = new Map(
  VICTORY_SONG_LINES.filter(({ key, setTitles }) => setTitles.length === 0 && !/^c\d/.test(key)).map(
    ({ key, line }) => [key, line],
  ),
)

interface VictoryCard {
  kind: 'set' | 'lyric'
  id: string
  title: string
}

/** In the order in which they are first sung. */
export const VICTORY_CARD_SEQUENCE: VictoryCard[] = VICTORY_SONG_LINES.flatMap(({ key, setTitles }): VictoryCard[] => {
  const line = VICTORY_LYRIC_LINES.get(key)
  if (line) return [{ kind: 'lyric', id: key, title: line }]
  return setTitles.map((title) => ({ kind: 'set', id: title, title }))
})

export const VICTORY_INTRO_WORDS = 'Did you think the challenge names were random?'.split(/\s+/)
export const isVictoryHighlightWord = (word: string): boolean => word.startsWith('random')
/** How long all words of the question stay, once the last one has come. */
export const VICTORY_INTRO_HOLD_SECONDS = 4
