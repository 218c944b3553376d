/*
 * Checks the rewards from the pure building of rows up to the opened program. The first test calls
 * the row functions directly, while the others start the program at a path with prepared answers
 * and then compare the address or the visible text. Library and television are both covered,
 * including an empty list and a first request that fails.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { UserType } from '../../../common/enumerations'
import type { Campaign } from '../../../common/records'
import { programOpen } from '../../testing/programOpen'
import { achievementGroupSlug, campaignRowsBuild } from './campaignRows'

/**
 * One word serves as id, slug, group and title, so a test names only what matters to it.
 */
const campaign = (groupSlug: string, changes: Partial<Campaign> = {}): Campaign => ({
  id: groupSlug,
  slug: groupSlug,
  groupSlug,
  title: groupSlug,
  description: null,
  urlBanner: null,
  urlThumb: null,
  setCount: 1,
  ...changes,
})
/**
 * The ampersand and the spaces in the title show whether the query is encoded: they must come out
 * as %26 and +.
 */
const trials = campaign('trials', { title: 'Salt & Snow', setCount: 27 })

test('one unlocked achievement of a campaign opens its reward, and a preview opens all', () => {
  const campaigns = [trials, campaign('other')]
  // Only the second entry may count. The first has the right group but is locked, and the third is
  // unlocked but belongs to no group.
  const catalog = [
    { unlocked: false, params: { groupSlug: 'other' } },
    { unlocked: true, params: { groupSlug: 'trials' } },
    { unlocked: true },
  ]
  expect(campaignRowsBuild(campaigns, catalog).map(({ achieved }) => achieved)).toEqual([true, false])
  // The catalog is empty here, so the preview alone has to open both.
  expect(campaignRowsBuild(campaigns, [], true).map(({ achieved }) => achieved)).toEqual([true, true])
  expect(campaignRowsBuild([trials], [])[0]).toMatchObject({
    fullscreenPath: '/fullscreen/rewards/?slug=trials',
    challengesPath: '/library/challenges/?groupSlug=trials&campaignTitle=Salt+%26+Snow',
  })
  // A missing params object and a group that is not a string both give null, not an exception.
  expect([achievementGroupSlug(undefined), achievementGroupSlug({ groupSlug: 7 as never })]).toEqual([null, null])
})

interface Rewards {
  campaigns?: Campaign[]
  /** The first question is not answered. */
  isFailing?: boolean
  isAdmin?: boolean
  isUnlocked?: boolean
}

/**
 * Starts the program signed in, with one achievement for the group "trials". Without options the
 * player is an ordinary user and that achievement is locked.
 */
async function rewardsOpen(path: string, { campaigns = [trials], isAdmin, isUnlocked, isFailing }: Rewards = {}) {
  const user = { id: '1', name: 'Ada', thumb: null, type: isAdmin ? UserType.ADMIN : UserType.USER }
  const achievement = { id: 'a', code: 'A', unlocked: isUnlocked === true, params: { groupSlug: 'trials' } }
  await programOpen({
    path,
    stored: { TOKEN: 'good' },
    answers: {
      apiAuth: { profileGet: () => user as never },
      apiBase: { eventCreate: () => ({}) as never },
      apiChallenges: {
        campaignsGet: () => {
          // The flag belongs to this one call of the function. The first request clears it and
          // throws, so the second one gets the campaigns.
          if (!isFailing) return campaigns
          isFailing = false
          throw new Error('no')
        },
      },
      apiVantor: { accountAchievementsGet: () => ({ catalog: [achievement], progression: null }) as never },
      'toggle-full-screen': () => undefined,
    },
  })
  return userEvent.setup()
}
const place = () => window.location.pathname + window.location.search

test('a locked reward leads to its challenges, an earned one to its show', async () => {
  const user = await rewardsOpen('/library/rewards/')
  // The name of the button is made of its texts in order, so one pattern checks badge, title and
  // number of sets together.
  await user.click(await screen.findByRole('button', { name: /Locked.*Salt & Snow.*27 challenge sets/ }))
  expect(place()).toBe('/library/challenges/?groupSlug=trials&campaignTitle=Salt+%26+Snow')
})

// Two separate ways to an open reward: the admin's achievement stays locked, the other player's is
// unlocked.
test.each([{ isAdmin: true }, { isUnlocked: true }])(
  'on the television a key opens the reward: %o',
  async (rewards) => {
    const user = await rewardsOpen('/bigPicture/rewards', rewards)
    // The key may come only after the card is there, as nothing can be opened while the lists
    // load.
    await screen.findByText('Unlocked')
    await user.keyboard('{Enter}')
    expect(place()).toBe('/fullscreen/rewards/?slug=trials')
  },
)

test('without a campaign there is a way to the challenges, and after a failure one to try again', async () => {
  const user = await rewardsOpen('/bigPicture/rewards', { campaigns: [] })
  await screen.findByText('No active challenge campaigns are available right now.')
  // No card exists, so this confirm has to reach the page's own branch for an empty list.
  await user.keyboard('{Enter}')
  await waitFor(() => expect(place()).toBe('/bigPicture/challenges'))
})

// Covers the retry of the hook as well: the campaigns are the list that failed, and they must be
// requested a second time.
test('a list that could not be loaded is asked for again', async () => {
  const user = await rewardsOpen('/library/rewards/', { isFailing: true })
  await screen.findByText('Could not load rewards right now. Try again later.')
  await user.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByText('Salt & Snow')
})
