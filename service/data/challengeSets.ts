// The challenges of the starting data. They are made for the small games of the demo library, in which a figure follows
// the pad and button A scores a point.
import { summitTrialsSetTitles } from '../../common/challenges/summitTrials'
import { NES_POINTS_ADDRESS, NES_X_ADDRESS, NES_Y_ADDRESS } from '../gameFiles/nesGame'

interface ChallengeRow {
  title: string
  objective: string
  success: string
  fail?: string
  /** Bytes of the game's memory at the start. */
  start?: Record<number, number>
  /** Without it the stage's limit holds. */
  seconds?: number
  isDraft?: boolean
  /** The author has still to capture where it starts. */
  isWithoutStart?: boolean
}

export interface ChallengeSetRow {
  title: string
  /** The title of the set that has to be completed before. */
  requires?: string
  isDraft?: boolean
  /** What the players lack of its games: the very file, or only the revision. */
  lacks?: 'file' | 'revision'
  /** How many other players have cleared it. */
  runnerCount?: number
  /** What the demo players have cleared, and how slowly, from 0 to 1; everybody at his own pace without a number. */
  demoRuns?: { stageCount: number; slowness?: number }
  /** All challenges of a stage are played in one game. */
  stages: ChallengeRow[][]
}

const address = (place: number) => `0xH${place.toString(16).padStart(4, '0')}`
const [POINTS, X, Y] = [NES_POINTS_ADDRESS, NES_X_ADDRESS, NES_Y_ADDRESS].map(address)
const IS_LEFT = `${X}<=16`
const IS_RIGHT = `${X}>=224`
const IS_TOP = `${Y}<=24`
const IS_BOTTOM = `${Y}>=200`
/** Each of these is enough. */
const anyOf = (...conditions: string[]) => ['1=1', ...conditions].join('S')
/** Each of these has to happen, in any order. */
const allOnce = (...conditions: string[]) => conditions.map((condition) => `${condition}.1.`).join('_')
const both = (one: string, other: string) => `N:${one}_${other}`

const HAS_LEFT_PICTURE = anyOf(`${X}<=3`, `${X}>=240`, `${Y}<=7`, `${Y}>=224`)
const HAS_SCORED = `${POINTS}!=d${POINTS}`
const HAS_MOVED = anyOf(`${X}!=120`, `${Y}!=160`)
const ALL_CORNERS = allOnce(
  both(IS_LEFT, IS_TOP),
  both(IS_RIGHT, IS_TOP),
  both(IS_LEFT, IS_BOTTOM),
  both(IS_RIGHT, IS_BOTTOM),
)

const startAt = (x: number, y: number) => ({ [NES_X_ADDRESS]: x, [NES_Y_ADDRESS]: y })
const startWith = (points: number) => ({ [NES_POINTS_ADDRESS]: points })

/** A challenge that is cleared by holding out for some seconds. */
const wait = (title: string, seconds: number, objective: string, fail?: string): ChallengeRow => ({
  title, objective, fail,
  success: `1=1.${seconds * 60}.`,
})
const score = (title: string, points: number, objective: string, changes?: Partial<ChallengeRow>): ChallengeRow => ({
  title, objective,
  success: `${POINTS}>=${points}`,
  ...changes,
})
const exactly = (title: string, points: number, objective: string, start?: ChallengeRow['start']): ChallengeRow => ({
  title, objective, start,
  success: `${POINTS}=${points}.60.`,
  fail: `${POINTS}>${points}`,
})
const walk = (title: string, objective: string, success: string, changes?: Partial<ChallengeRow>): ChallengeRow => ({
  title, objective, success, fail: HAS_LEFT_PICTURE,
  ...changes,
})

const within = (seconds: number, challenge: ChallengeRow): ChallengeRow => ({ ...challenge, seconds })

/**
 * What is played in each set of the campaign, in the order of their titles: each challenge is a stage of its own. The
 * higher it gets, the less time is left over for whoever wants a rainbow.
 */
const summitTrialsStages: ChallengeRow[][] = [
  [
    within(10, score('Pocket Money', 5, 'Score 5 points.')),
    within(8, score('And One More', 6, 'Score 6 points.')),
  ],
  [wait('On the Boil', 10, 'Watch the kettle for ten seconds.')],
  [within(10, walk('First Rung', 'Climb to the top of the picture.', IS_TOP, { start: startAt(120, 190) }))],
  [within(8, score('Ten Short', 99, 'You have 89 points. Make it 99.', { start: startWith(89) }))],
  [
    within(8, walk('Heel to Toe', 'Walk to the right edge.', IS_RIGHT)),
    within(15, walk('Home by Supper', 'Touch the right edge and the left one.', allOnce(IS_RIGHT, IS_LEFT))),
  ],
  [within(10, walk('Moonrise', 'Go to the upper right corner.', `${IS_RIGHT}_${IS_TOP}`, { start: startAt(24, 190) }))],
  [within(8, score('Do Not Wake Them', 12, 'Score 12 points without taking a step.', { fail: HAS_MOVED }))],
  [within(8, exactly('Seventh Note', 7, 'Stop at 7 points, not one more.'))],
  [
    within(8, score('Fifteen Stones', 15, 'Score 15 points.')),
    within(10, exactly('And None Dropped', 16, 'Stop at exactly 16 points.')),
  ],
  [within(25, walk('Edge of the Map', 'Touch all four corners.', ALL_CORNERS))],
  [wait('Stand Your Ground', 8, 'Do not move for eight seconds.', HAS_MOVED)],
  [within(8, score('Ha Ha Ha', 20, 'Score 20 points.'))],
  [
    within(
      8,
      walk('Straight Up', 'Climb to the top without a step aside.', IS_TOP, { fail: anyOf(`${X}!=120`, `${Y}>=224`) }),
    ),
  ],
  [
    within(
      8,
      walk('Eyes Ahead', 'Reach the top. Never go down.', IS_TOP, {
        start: startAt(40, 180),
        fail: anyOf(`${Y}>180`, `${X}<=3`, `${X}>=240`),
      }),
    ),
    within(8, score('Higher Still', 22, 'Score 22 points.')),
  ],
  [
    within(
      9,
      walk('Chimney to Chimney', 'Cross the picture along its upper edge.', IS_RIGHT, {
        start: startAt(16, 24),
        fail: anyOf(`${Y}>40`, `${Y}<=7`, `${X}<=3`),
      }),
    ),
  ],
  [
    within(8, exactly('Six Beats', 6, 'Stop at 6 points, not one more.')),
    within(8, exactly('Six Dozen', 72, 'You have 60 points. Stop at 72.', startWith(60))),
  ],
  [within(8, score('Drum Roll', 25, 'Score 25 points.'))],
  [
    within(
      12,
      walk(
        'Call and Echo',
        'Score a point at the left edge, and one at the right.',
        allOnce(both(IS_LEFT, HAS_SCORED), both(IS_RIGHT, HAS_SCORED)),
      ),
    ),
  ],
  [within(10, walk('Down and Up', 'Touch the bottom and the top.', allOnce(IS_BOTTOM, IS_TOP)))],
  [within(9, score('Thirty Up', 30, 'Score 30 points.'))],
  [
    within(
      12,
      walk(
        'Left, Right',
        'Touch both sides, with 10 points in your pocket.',
        `${allOnce(IS_LEFT, IS_RIGHT)}_${POINTS}>=10`,
      ),
    ),
  ],
  [
    within(
      8,
      walk('Both Hands Full', 'Reach the left edge without a point.', IS_LEFT, {
        fail: anyOf(`${POINTS}>0`, `${X}>=240`),
      }),
    ),
  ],
  [within(11, exactly('Half Past', 30, 'Stop at exactly 30 points.'))],
  [within(10, score('Before the Light', 99, 'You have 64 points. Make it 99.', { start: startWith(64) }))],
  [within(23, walk('Snow Angel', 'Touch all four corners.', ALL_CORNERS))],
  [
    within(
      8,
      walk('Through the Gap', 'Leave at the top, in the middle.', `${IS_TOP}_${X}>=112_${X}<=128`, {
        start: startAt(24, 190),
      }),
    ),
  ],
  [
    within(11, score('Last Steps', 40, 'Score 40 points.')),
    within(22, walk('The Summit', 'Touch all four corners, and score 10 points.', `${ALL_CORNERS}_${POINTS}>=10`)),
  ],
]

/** The later the set, the fewer players have cleared it, and nobody has cleared the last ones. */
export const summitTrialsRows: ChallengeSetRow[] = summitTrialsSetTitles.map((title, index) => ({
  title,
  runnerCount: Math.max(0, 12 - Math.floor(index / 2)),
  stages: summitTrialsStages[index]!.map((challenge) => [challenge]),
}))

/** Sets that belong to no campaign. */
export const otherSetRows: ChallengeSetRow[] = [
  {
    title: 'First Steps',
    runnerCount: 9,
    // The demo players have still to clear the last stage.
    demoRuns: { stageCount: 2 },
    stages: [
      [wait('Warm Up', 12, 'Hold out for twelve seconds.')],
      [score('Light Feet', 1, 'Score a point.'), score('Lighter Feet', 1, 'Score a point. Do not fall.')],
      [wait('Second Breath', 12, 'Hold out for twelve seconds, without a point.', `${POINTS}>0`)],
    ],
  },
  {
    title: 'Second Wind',
    requires: 'First Steps',
    stages: [
      [walk('Thin Ice', 'Cross to the right edge.', IS_RIGHT, { start: startAt(24, 160) })],
      [score('Last One Standing', 10, 'Score 10 points without taking a step.', { fail: HAS_MOVED })],
    ],
  },
  {
    title: 'Under Construction',
    isDraft: true,
    stages: [
      [
        walk('Keyhole', 'Leave through the upper left corner.', `${IS_LEFT}_${IS_TOP}`),
        score('Without a Map', 5, 'Score 5 points on the way back.'),
        { title: '', objective: 'Not thought out yet.', success: '', isWithoutStart: true },
      ],
    ],
  },
  {
    title: 'Open House',
    // With the slowest runs of 16, the demo players are not among the first of the leaderboard, which shows their own rows
    // below a gap.
    runnerCount: 14,
    demoRuns: { stageCount: 1, slowness: 1 },
    stages: [
      [
        score('Doorbell', 3, 'Score 3 points.'),
        score('Doorstop', 8, 'Score 8 points without taking a step.', { fail: HAS_MOVED, isDraft: true }),
      ],
    ],
  },
  { title: 'Other Pressing', lacks: 'revision', stages: [[score('B-Side', 10, 'Score 10 points.')]] },
  { title: 'Lost Cartridge', lacks: 'file', stages: [[score('Found Again', 10, 'Score 10 points.')]] },
]
