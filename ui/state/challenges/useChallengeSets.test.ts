import { act, renderHook, waitFor } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Challenge, ChallengeSet, UserFile, UserGame } from '../../../common/records'
import { answerLater } from '../../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { accountStoresClear } from '../account/accountStores'
import { adminChallengesLoad, challengeProgressReload } from './ChallengeSetsStore'
import { useChallengeSets } from './useChallengeSets'

const challenge = (id: string, supportedRomHashes: string[] | null = ['bb']) =>
  ({ id, gameId: 'game', systemCode: 'NES', romHash: 'AA', supportedRomHashes }) as Challenge
const entry = { id: 'set', title: 'First', publishedAt: '2025-11-03', locked: false, playable: false } as ChallengeSet
const stages = [
  { id: 'stage', index: 0, timeLimitFrames: 1800, challenges: [challenge('one'), challenge('two', null)] },
]
const file = (id: string, fileHash: string | null) => ({ id, fileHash, path: `/games/${id}` }) as UserFile

let files: UserFile[]
let stars: number
let core: IpcStandIn

beforeEach(() => {
  ;[files, stars] = [[], 0]
  core = ipcStandIn({
    apiBase: { computerNameGet: () => 'desk' },
    apiChallenges: {
      setsGet: () => [entry],
      setGet: () => ({
        ...entry,
        stages,
        progressByStageId: { stage: { bestStars: stars, attempts: 1, bestTimeFrames: 60, isRainbow: false } },
      }),
      adminChallengesGet: () => [],
    },
    apiVantor: {
      userGameGet: () => ({ id: 'own', userFiles: files }) as unknown as UserGame,
      userFileUpdate: () => file('', null),
    },
    apiRetroAchieve: { hashFile: (path) => ({ hash: path.endsWith('right') ? 'aa' : 'BB', raConsoleId: 7 }) },
  })
})

const setShown = () => renderHook(() => useChallengeSets())

test('a set that lacks its ROM can be played at the first visit after the ROM was added', async () => {
  files = [file('other', null)]
  const { result, unmount } = setShown()
  await waitFor(() => expect(result.current.value?.[0]?.wrongRevisionRomHashes).toEqual(['aa']))
  expect(result.current.value?.[0]).toMatchObject({ playable: false, missingRomHashes: ['aa'] })
  unmount()

  files.push(file('right', null))
  const { result: next } = setShown()
  await waitFor(() => expect(next.current.value?.[0]?.playable).toBe(true))
  expect(next.current.value?.[0]).toMatchObject({
    romHashToUserFileId: { aa: 'right' },
    missingRomHashes: [],
    wrongRevisionRomHashes: [],
  })
  // One look for both challenges at each visit, and one hash for each file.
  expect(core.callsOf('apiVantor', 'userGameGet')).toHaveLength(2)
  expect(core.callsOf('apiVantor', 'userFileUpdate')).toEqual([
    ['other', { fileHash: 'bb' }],
    ['right', { fileHash: 'aa' }],
  ])
})

test('only the set that failed to load is asked for again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const other = { ...entry, id: 'other' }
  const setGet = (id: string) => {
    if (id === 'other') throw new Error('Out of order')
    return { ...entry, stages, progressByStageId: {} }
  }
  core.answersAdd({ apiChallenges: { setsGet: () => [entry, other], setGet } })
  const { result } = setShown()
  await waitFor(() => expect(result.current.error).toBe('Out of order'))
  act(() => result.current.retry())
  await waitFor(() => expect(core.callsOf('apiChallenges', 'setGet')).toEqual([['set'], ['other'], ['other']]))
  expect(core.callsOf('apiChallenges', 'setsGet')).toHaveLength(1)
})

test('a stored result shows its stars on the open screen', async () => {
  const { result } = setShown()
  const starsShown = () => result.current.value?.[0]?.progressByStageId?.stage?.bestStars
  await waitFor(() => expect(starsShown()).toBe(0))
  stars = 3
  await act(() => challengeProgressReload('set'))
  expect(starsShown()).toBe(3)
})

test("after another player's sign-in nothing of the first one is shown, also when it arrives late", async () => {
  stars = 3
  const { result, unmount } = setShown()
  await waitFor(() => expect(result.current.value?.[0]?.progressByStageId?.stage?.bestStars).toBe(3))
  const late = answerLater<ChallengeSet>()
  core.answersAdd({ apiChallenges: { setGet: late.answer } })
  const reload = challengeProgressReload('set')
  await waitFor(() => expect(core.callsOf('apiChallenges', 'setGet')).toHaveLength(2))
  unmount()
  accountStoresClear()
  core.answersAdd({ apiChallenges: { setGet: () => ({ ...entry, stages, progressByStageId: {} }) } })
  const next = setShown()
  const shown: unknown[] = []
  late.resolve({ ...entry, stages, progressByStageId: { stage: { bestStars: 3 } } } as unknown as ChallengeSet)
  await reload
  await waitFor(() => {
    shown.push(next.result.current.value?.[0]?.progressByStageId)
    expect(next.result.current.value?.[0]?.progressByStageId).toEqual({})
  })
  expect(JSON.stringify(shown)).not.toContain('bestStars')
})

test('drafts are asked for once for each query, also when there are none', async () => {
  await adminChallengesLoad({ gameId: 'game', romHash: 'AA' })
  await adminChallengesLoad({ romHash: 'aa', gameId: 'game' })
  expect(core.callsOf('apiChallenges', 'adminChallengesGet')).toHaveLength(1)
})
