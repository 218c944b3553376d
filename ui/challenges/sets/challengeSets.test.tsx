/*
 * Checks how a set's stars turn into its progress, its next stage and its texts, and how the
 * challenge pages of the library and the television show and reopen sets. The first tests call the
 * functions of `challengeSetProgress` directly on sets built by `setOf`. The later ones start the
 * whole program through `challengesOpen`, which answers its requests from five fixed sets, and
 * work it by mouse and keys. `locationGo` moves the address under the running program, as leaving
 * for a stage and coming back would.
 */
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Challenge, ChallengeSet } from '../../../common/records'
import { programOpen } from '../../testing/programOpen'
import {
  challengeBestTimeLabel,
  challengeRunHref,
  challengeSetProgress,
  missingRomsMessage,
} from './challengeSetProgress'

/**
 * The cast leaves out the fields that are not set here. `setOf` passes the hash as "AA", while its
 * file table is keyed by "aa", so an address with `userFileId=file&romHash=aa` also proves that
 * the case of a hash does not matter.
 */
const challenge = (id: string, romHash: string) =>
  ({
    id,
    title: `Task ${id}`,
    gameId: 'g',
    systemCode: 'NES',
    romHash,
    raGameId: 7,
    game: { title: 'Pong' },
  }) as Challenge

/** A set with a stage for each number of stars; null was never played. */
const setOf = (title: string, stars: (number | null)[], changes: Partial<ChallengeSet> = {}): ChallengeSet => ({
  id: title,
  title,
  slug: title,
  groupSlug: 'trials',
  urlThumb: null,
  publishedAt: '2025-11-03',
  locked: false,
  requiredSetTitle: null,
  playable: true,
  totalStars: 0,
  stageCount: stars.length,
  romHashToUserFileId: { aa: 'file' },
  missingRomHashes: [],
  leaderboard: null,
  stages: stars.map((_, index) => ({
    id: `${title}${index}`,
    index,
    timeLimitFrames: 1800,
    challenges: [challenge(`${title}${index}`, 'AA')],
  })),
  progressByStageId: Object.fromEntries(
    stars.flatMap((bestStars, index) =>
      bestStars === null
        ? []
        : [[`${title}${index}`, { bestStars, attempts: 2, bestTimeFrames: 60, isRainbow: false }]],
    ),
  ),
  ...changes,
})

// Each stage can give three stars, so three stages make a maximum of 9. One star on one of two
// stages already clears the set, but mastering takes three on each: 3 and 1 do not master it. The
// run goes on at the stage with the fewest stars, where one never played counts as none, and at
// the first of equals: 3, 0, 3 leads to stage 1, but 2, 2 to stage 0.
test.each([
  { stars: [null, null], is: { best: 0, maximum: 6, stars: 0, isCleared: false }, next: 0 },
  { stars: [1, null], is: { best: 1, maximum: 6, stars: 1, isCleared: true }, next: 1 },
  { stars: [2, 2], is: { best: 4, maximum: 6, stars: 2, isMastered: false }, next: 0 },
  { stars: [3, 0, 3], is: { best: 6, maximum: 9, stars: 2 }, next: 1 },
  { stars: [3, 1], is: { best: 4, isMastered: false }, next: 1 },
  { stars: [3, 3], is: { best: 6, maximum: 6, stars: 3, isMastered: true }, next: 0 },
])('a set with the stars $stars goes on at stage $next', ({ stars, is, next }) => {
  // The title is also the set's id and the start of its stage ids, so stage 1 of "One" is "One1"
  // in the expected address. The way back is encoded, because its slashes stand within a query
  // value.
  const set = setOf('One', stars)
  expect(challengeSetProgress(set)).toMatchObject(is)
  expect(challengeRunHref(set, false, '/library/challenges')).toBe(
    `/webEmulator/challenge?id=g&userFileId=file&romHash=aa&raGameId=7&setId=One&stageId=One${next}&return=%2Flibrary%2Fchallenges`,
  )
})

// Each row is stars, rainbow, attempts. Fewest stars decide first: with 2, 3 and 1 stars stage 2
// is next, although stage 1 has fewer attempts. Among equal stars a stage without a rainbow goes
// first, even with 4 attempts against 1. Then the fewer attempts win, and after that the earlier
// stage.
test.each([
  {
    played: [
      [3, false, 1],
      [3, false, 1],
    ],
    next: 0,
  },
  {
    played: [
      [3, false, 2],
      [3, false, 1],
    ],
    next: 1,
  },
  {
    played: [
      [3, true, 1],
      [3, false, 4],
    ],
    next: 1,
  },
  {
    played: [
      [3, true, 3],
      [3, true, 2],
    ],
    next: 1,
  },
  {
    played: [
      [2, false, 5],
      [3, false, 1],
      [1, false, 2],
    ],
    next: 2,
  },
] as const)('every stage of a cleared set has its turn: $played', ({ played, next }) => {
  // `setOf` gives each played stage two attempts and no rainbow, so the row's own values are
  // written over them afterwards. The progress entry is there for each stage, because no row holds
  // null stars.
  const set = setOf(
    'One',
    played.map(([stars]) => stars),
  )
  for (const [index, [, isRainbow, attempts]] of played.entries())
    Object.assign(set.progressByStageId![`One${index}`]!, { isRainbow, attempts })
  expect(challengeRunHref(set, false, '/')).toContain(`stageId=One${next}&`)
})

// The times are frames at 60 a second: 3599 / 60 is 59.98 seconds, 3600 is exactly one minute and
// 3660 is one second more. Zero frames stand for no time at all and give a dash.
test('a best time drops its fraction from a minute on', () => {
  expect([0, 3599, 3600, 3660].map(challengeBestTimeLabel)).toEqual(['—', '59.98s', '1:00', '1:01'])
})

// "aa" is missing twice but named once. It gets the title "Pong" from the stage's challenge, whose
// hash is "AA"; no challenge uses "bb", so the bare hash has to do.
test('every missing ROM is named once, and that the copy is of another revision', () => {
  const set = setOf('One', [null], {
    playable: false,
    missingRomHashes: ['aa', 'aa', 'bb'],
    wrongRevisionRomHashes: ['aa'],
  })
  expect(missingRomsMessage(set)).toBe('Import the required ROMs: Pong (aa) (your copy is a different revision), bb')
  expect(challengeRunHref(set, false, '/')).toBeNull()
})

/**
 * Opens the program at a path with five sets: two cleared, of which one is mastered, and three
 * never played, of which one is locked, one lacks its ROM and one is unpublished. The counts on
 * the tabs in the tests below follow from these. A test can pass its own `setGet` to hold back the
 * details of the sets.
 */
async function challengesOpen(path: string, setGet?: () => Promise<ChallengeSet>) {
  const sets = [
    setOf('Begun', [1, null]),
    setOf('Mastered', [3]),
    setOf('Locked', [null], { locked: true, requiredSetTitle: 'Begun', playable: false }),
    setOf('Lacking', [null], { groupSlug: 'other' }),
    setOf('Draft', [null], { publishedAt: null }),
  ]
  // The user's only file has the hash "aa", so "BB" is a ROM that he lacks. The set itself still
  // has an empty `missingRomHashes`, so the message in its dialog cannot come from there.
  sets[3]!.stages![0]!.challenges = [challenge('lacking', 'BB')]
  await programOpen({
    path,
    stored: { TOKEN: 'good' },
    answers: {
      apiChallenges: {
        // The list comes without stages and progress, so what is cleared can be known only from
        // the answers of `setGet` for the single sets.
        setsGet: () => sets.map(({ stages, progressByStageId, ...entry }) => entry),
        setGet: setGet ?? ((setId) => sets.find(({ id }) => id === setId)!),
      },
      apiVantor: { userGameGet: () => ({ id: 'own', userFiles: [{ id: 'file', fileHash: 'aa' }] }) as never },
      apiBase: { eventCreate: () => ({}) as never },
      'toggle-full-screen': () => undefined,
    },
  })
  return userEvent.setup()
}

// With the group "trials" in the address, "Begun" and "Mastered" are cleared and "Lacking", of
// another group, is hidden. Without the filter "Locked", "Lacking" and "Draft" make the three that
// are not cleared.
test('the library shows what is cleared, and opens a set that lacks only its ROM, but none that is locked', async () => {
  const user = await challengesOpen('/library/challenges/?groupSlug=trials&campaignTitle=Trials')
  await screen.findByRole('tab', { name: 'Cleared2' })
  expect(screen.queryByRole('button', { name: 'Lacking' })).toBeNull()
  await user.click(screen.getByRole('button', { name: 'Clear campaign filter' }))
  await screen.findByRole('tab', { name: 'Not cleared3' })
  expect(screen.getByRole('button', { name: 'Locked' })).toHaveProperty('disabled', true)
  expect(screen.getByRole('button', { name: 'Draft' })).toHaveProperty('disabled', true)

  await user.click(screen.getByRole('button', { name: 'Lacking' }))
  const dialog = await screen.findByRole('dialog', { name: 'Lacking' })
  await within(dialog).findByText('Import the required ROM: Pong (bb)')
  expect(within(dialog).getByRole('button', { name: 'Start run' })).toHaveProperty('disabled', true)
  await user.click(within(dialog).getByRole('button', { name: 'Back' }))

  // "beg" matches only the title "Begun" here, so the card of "Mastered" goes. "Begun" has a star
  // already, hence the button to run it again.
  await user.type(screen.getByPlaceholderText('Filter sets…'), 'beg')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Mastered' })).toBeNull())
  await user.click(screen.getByRole('button', { name: 'Begun' }))
  await screen.findByRole('button', { name: 'Run set again' })
})

test('on the television a link opens its set once, and keys reach every filter and card', async () => {
  const user = await challengesOpen('/bigPicture/challenges?setId=Locked')
  const dialog = await screen.findByRole('dialog', { name: 'Locked' })
  await within(dialog).findByText('Complete "Begun" first')
  // In `user.keyboard` a doubled bracket is one press of "[". Enter and "[" must do nothing while
  // the dialog of the locked set is open, then Backspace closes it. The query has to be gone by
  // then, or the link would open the set again.
  await user.keyboard('{Enter}[[{Backspace}')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(window.location.search).toBe('')

  // From "All" round to the last filter.
  await user.keyboard('[[')
  // One step back from "All" is the last filter, so the earlier "[" under the dialog did not move
  // the filter: it would have ended one filter further back.
  await waitFor(() => expect(screen.getByRole('tab', { selected: true, name: 'Mastered1' })).toBeTruthy())
  await user.keyboard('{Enter}')
  await screen.findByRole('dialog', { name: 'Mastered' })
  await user.keyboard('m')
  await screen.findByRole('dialog', { name: 'Menu' })
})

test.each(['/library/challenges/', '/bigPicture/challenges'])(
  'nobody is told on %s that no set is cleared while the service is silent',
  async (path) => {
    // The promise never settles, so the list is known but no progress is. The tab "All" can count
    // its five sets, while "Cleared" and "Mastered" must carry no number: a name given as a string
    // has to match in full, so "Cleared0" would not be found.
    const user = await challengesOpen(path, () => new Promise(() => undefined))
    await screen.findByRole('tab', { name: 'All5' })
    await user.click(screen.getByRole('tab', { name: 'Cleared' }))
    expect(screen.queryByText(/No challenge sets match|^0$/)).toBeNull()
    expect(screen.getByRole('tab', { name: 'Mastered' })).toBeTruthy()
  },
)

/**
 * `replaceState` changes the address without an event, so `popstate` is sent by hand for the
 * router to read it again. `act` lets React finish the change before the test goes on.
 */
const locationGo = (href: string) =>
  act(() => {
    window.history.replaceState(null, '', href)
    window.dispatchEvent(new PopStateEvent('popstate'))
  })

test('whoever comes back from a stage by keys goes on at the card of his set', async () => {
  // This page is drawn without a screen, which never marks the focus as reached by keys.
  const { matches } = Element.prototype
  // Registered before the spy is set, so the prototype is restored even if the test fails halfway;
  // otherwise later tests would run with the changed `matches`.
  onTestFinished(() => void vi.restoreAllMocks())
  vi.spyOn(Element.prototype, 'matches').mockImplementation(function (this: Element, selector) {
    return selector === ':focus-visible' ? this === document.activeElement : matches.call(this, selector)
  })
  const user = await challengesOpen('/library/challenges')
  const card = await screen.findByRole('button', { name: 'Mastered' })
  act(() => card.focus())
  await user.keyboard('{Enter}')
  await screen.findByRole('dialog', { name: 'Mastered' })
  // Leaving takes the whole page away with its dialog and its card. After the return the card is a
  // new element, so the test looks it up again instead of comparing with `card`.
  locationGo('/bigPicture/playjam')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  locationGo('/library/challenges')
  await screen.findByRole('dialog', { name: 'Mastered' })
  await user.keyboard('{Escape}')
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Mastered' })))
})

// Enter opens "Begun" without a step before it, so the first card has the focus from the start.
// Backspace must close the dialog alone, and the path shows that the page was not left as well.
test('whoever comes back from a stage finds his set open on the television, and "back" closes only that', async () => {
  const user = await challengesOpen('/bigPicture/challenges')
  await screen.findByRole('button', { name: 'Begun' })
  await user.keyboard('{Enter}')
  await screen.findByRole('dialog', { name: 'Begun' })
  locationGo('/bigPicture/playjam')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  locationGo('/bigPicture/challenges')
  await screen.findByRole('dialog', { name: 'Begun' })
  await user.keyboard('{Backspace}')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(window.location.pathname).toBe('/bigPicture/challenges')
})
