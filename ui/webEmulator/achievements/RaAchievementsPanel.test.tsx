import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Game } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { accountStoresClear } from '../../state/account/accountStores'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { RaAchievementsPanel } from './RaAchievementsPanel'

/**
 * Ids 0 to 6 are earned and only 7 is locked. At 10 points each that makes 70 of 80, and 7 / 8 =
 * 87.5 is shown as 88%.
 */
const achievements = Array.from({ length: 8 }, (_, at) => ({
  id: at,
  title: `Deed ${at}`,
  description: '',
  points: 10,
  badgeName: '',
  dateEarned: at < 7 ? '2026-03-05T12:00:00Z' : null,
  dateEarnedHardcore: null,
}))
/**
 * Shared by the tests and not reset here, so a test that closes the panel ahead of the first would
 * upset its count of one call.
 */
const onClose = vi.fn()

const counts = { numAchievements: 8, numAwardedToUser: 7, numAwardedToUserHardcore: 0 }

async function panelOpen(shown: typeof achievements | null = achievements) {
  const core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      raGameLookup: () => ({ pendingHydration: false, raGame: null, achievements: [] }),
      raUserGameAchievementGrid: () =>
        shown ? { ...counts, achievements: shown } : { statusCode: 500, message: 'Down' },
      raUserGameProgress: () => ({ ...counts, unlocks: {} }),
    },
  })
  accountStoresClear()
  useGameDetailsStore.setState({ game: { id: 'game', idRa: 7 } as Game })
  render(<RaAchievementsPanel onClose={onClose} />, { wrapper: GamepadProvider })
  await act(async () => {})
  return core
}
/**
 * The focus is looked up twice because the key going down may already have moved it.
 */
const press = (key: string) => {
  fireEvent.keyDown(document.activeElement ?? document.body, { key })
  fireEvent.keyUp(document.activeElement ?? document.body, { key })
}
const rowFocused = () => document.activeElement?.querySelector('.player-row-title')?.textContent

beforeEach(() => {
  Element.prototype.scrollIntoView = () => {}
})

// A page is five rows: from row 1 the first "e" lands on 6, the last one earned, and the second
// stays there. Each "]" changes the list and starts at its top.
test('both lists are gone through with keys or pad, and tell how far the player is', async () => {
  await panelOpen()
  screen.getByText('7 / 8 unlocked · 70 / 80 points · 88% mastery')
  expect(rowFocused()).toBe('Deed 0')
  press('ArrowDown')
  press('e')
  expect(rowFocused()).toBe('Deed 6')
  press('e')
  expect(rowFocused()).toBe('Deed 6')
  press(']')
  expect(rowFocused()).toBe('Deed 7')
  press(']')
  expect(rowFocused()).toBe('Deed 0')
  press('x')
  expect(onClose).toHaveBeenCalledOnce()
})

test('a list without achievements says so', async () => {
  await panelOpen([])
  screen.getByText('No achievements found in this list.')
})

// The retry button takes the focus once loading has failed, so Enter presses it. The good answer
// has to be added before that.
test('a list that was refused is asked for again without a mouse', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const core = await panelOpen(null)
  screen.getByText('Could not load achievement list.')
  core.answersAdd({ apiVantor: { raUserGameAchievementGrid: () => ({ ...counts, achievements }) } })
  press('Enter')
  await act(async () => {})
  expect(rowFocused()).toBe('Deed 0')
})
