/** The campaign whose reward is the victory show. The service has its sets and achievements. */
export const SUMMIT_TRIALS = {
  groupSlug: 'summit-trials',
  achievementCodes: {
    threeStar: 'CHALLENGE_SET_THREE_STAR_SEPTEMBER_2026',
    rainbow: 'CHALLENGE_SET_RAINBOW_RUNNER_SEPTEMBER_2026',
  },
} as const

/**
 * The titles of the campaign's sets in the order in which they are played. Each is a few words of a line of the victory
 * show's song, which finds its sets by them.
 */
export const summitTrialsSetTitles = [
  'One More Coin',
  'Kettle Song',
  'Ladder in the Rain',
  'Lost by Ten',
  'Borrowed Boots',
  'Paper Moon',
  'Lantern of Fireflies',
  'Whistled Out of Tune',
  'Count the Stones',
  'Map in My Hat',
  "The Wind's Answer",
  'Laugh Anyway',
  'Up We Go',
  'No Looking Down',
  'Over the Rooftops',
  'Six Small Hearts',
  'One Loud Drum',
  'Tell the Mountain',
  'Fall Down Twice',
  'Get Up Three Times',
  'Stumbles That Rhyme',
  'Pass the Rope',
  'Half Past Night',
  'Nearly Dawn',
  'Snow on My Sleeve',
  'Sky Ajar',
  'Star in My Shoe',
] as const
