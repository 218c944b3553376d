import { act, fireEvent, render, screen, within } from '@testing-library/react'
import toast from 'react-hot-toast'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AchievementCatalogItem } from '../../common/records'
import { AppToastHost } from '../kit/AppToasts'
import { accountStoresClear } from '../state/account/accountStores'
import { ipcStandIn } from '../testing/ipcStandIn'
import { AchievementsSettingsPage } from './AchievementsSettingsPage'
import { achievementToastShow } from './achievementToastShow'
import { beltStyle, levelProgressPercent, tierStyle, unlockDateFormat } from './progressionDisplay'

/**
 * A locked gold achievement worth 50 points. The changes are spread last, so they win over the
 * defaults, and a test names only what matters to it.
 */
const entry = (changes: Partial<AchievementCatalogItem>): AchievementCatalogItem => ({
  id: 'a',
  code: 'A',
  category: 'MUSIC',
  title: 'Own title',
  description: 'Do it.',
  tier: 'GOLD',
  points: 50,
  iconUrl: null,
  isHidden: false,
  sortOrder: 1,
  unlocked: false,
  unlockedAt: null,
  progressValue: 0,
  progressMax: 1,
  ...changes,
})
/**
 * xpToNextLevel is what is still to be earned, not the total at which the next level begins, so
 * the page is expected to show these 1500 unchanged.
 */
const progression = {
  level: 2,
  levelName: 'Explorer',
  levelTier: 'YELLOW BELT',
  levelIconUrl: null,
  xpTotal: 1250,
  xpLevelMin: 1000,
  xpToNextLevel: 1500,
  xpTotal7d: 10,
  xpTotal30d: 20,
  achievementsCount: 3,
  achievementsCountVantor: 1,
  achievementsCountRa: 2,
}

beforeEach(() => accountStoresClear())
afterEach(() => toast.remove())

// The percent is what was earned in this level, divided by that plus what is still missing. With
// 1250 points, a level that starts at 1000 and 750 missing, this is 250 of 1000, so 25. One of 8
// is 12.5 and is rounded up to 13. A total below the start of the level gives 0 and not a negative
// number, and nothing missing, as 0 or null, gives a full bar.
test.each([
  { xpTotal: 1250, xpLevelMin: 1000, xpToNextLevel: 750, percent: 25 },
  { xpTotal: 1, xpLevelMin: 0, xpToNextLevel: 7, percent: 13 },
  { xpTotal: 990, xpLevelMin: 1000, xpToNextLevel: 100, percent: 0 },
  { xpTotal: 1000, xpLevelMin: 1000, xpToNextLevel: 0, percent: 100 },
  { xpTotal: 1000, xpLevelMin: 0, xpToNextLevel: null, percent: 100 },
])('$xpTotal points, $xpToNextLevel before the next level, are $percent %', ({ percent, ...level }) => {
  expect(levelProgressPercent(level)).toBe(percent)
})

// An unknown belt falls back to the white one and a missing tier to bronze, while a tier in lower
// case is still recognised. A date that is missing or can't be read gives null, which lets callers
// leave it out.
test('what the service names in an unknown way still has a look', () => {
  expect([beltStyle('PLAID BELT').label, tierStyle('platinum').label, tierStyle(null).label]).toEqual([
    ...['White Belt', 'Platinum', 'Bronze'],
  ])
  expect([unlockDateFormat(null), unlockDateFormat('soon')]).toEqual([null, null])
})

/**
 * Opens the page on the Vantor tab by its address. The leaderboard is refused from the start, and
 * the refusal arrives as an ordinary answer with a status code, not as a rejected call.
 */
function pageOpen(catalog: AchievementCatalogItem[]) {
  const core = ipcStandIn({
    apiVantor: {
      accountAchievementsGet: () => ({ catalog, progression }),
      accountLeaderboardGet: () => ({ statusCode: 500, message: 'Down' }),
    },
  })
  render(
    <MemoryRouter initialEntries={['/settings/achievements/?tab=vantor']}>
      <AchievementsSettingsPage />
      <AppToastHost />
    </MemoryRouter>,
  )
  return core
}

test('a secret stays one until it is unlocked, and a picture that is broken gives way to a trophy', async () => {
  const secret = { isHidden: true, iconUrl: 'https://media.example/a.png' }
  pageOpen([
    entry({ id: 'b', title: 'Found', sortOrder: 2, unlocked: true, ...secret }),
    entry({ id: 'a', title: 'Not found', ...secret }),
  ])
  // The catalog lists these two the other way round; the locked one has the lower sortOrder and is
  // expected first.
  const [locked, unlocked] = await screen.findAllByRole('article')
  within(locked!).getByText('Secret achievement')
  within(locked!).getByText('+50')
  // The entry does have an iconUrl, but the picture would give the secret away as surely as the
  // title.
  expect(locked!.querySelector('img')).toBeNull()
  within(unlocked!).getByText('Found')
  // The failed load is played by hand, as the test doesn't wait for a real picture.
  fireEvent.error(unlocked!.querySelector('img')!)
  expect(unlocked!.querySelector('img')).toBeNull()
  screen.getByText('1,500 XP to next')
})

test('a leaderboard that the service refuses is no empty one, and can be asked for again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const core = pageOpen([])
  fireEvent.click(await screen.findByRole('tab', { name: 'Leaderboards' }))
  await screen.findByText('Failed to load leaderboard.')
  expect(screen.queryByText(/No leaderboard entries/)).toBeNull()
  // The answer has to be replaced before the press, so that the second request gets an empty list.
  // Its text differs from that of the failure, which shows that the two cases are kept apart.
  core.answersAdd({ apiVantor: { accountLeaderboardGet: () => ({ results: [] }) } })
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByText('No leaderboard entries yet for this period.')
})

test('the card of an unlock says what it is and gives, and a press or another player puts it away', () => {
  render(<AppToastHost />)
  act(() => void achievementToastShow(entry({ unlocked: true })))
  // The name of the card is matched in reading order: heading, points, tier, category, title. Tier
  // and category are expected as words, not as the capitals of the record.
  const card = screen.getByRole('button', { name: /Vantor Achievement Unlocked!.*\+50 XP.*Gold.*Music.*Own title/ })
  // The running game keeps the keys.
  expect(fireEvent.mouseDown(card)).toBe(false)
  fireEvent.click(card)
  // A press only marks the card as leaving; it is still in the document at this point, so its
  // attribute can be read.
  expect(card.hasAttribute('data-leaving')).toBe(true)
  act(() => void achievementToastShow(entry({ unlocked: true, title: 'Second' })))
  screen.getByRole('button', { name: /Second/ })
  // The second card has not been pressed, so it can only go because the account stores were
  // cleared, which is what a change of player comes down to here.
  act(accountStoresClear)
  expect(screen.queryByRole('button', { name: /Unlocked!/ })).toBeNull()
})
