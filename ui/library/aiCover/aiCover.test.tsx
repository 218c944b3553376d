import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { UserGame } from '../../../common/records'
import { AppToastHost } from '../../kit/AppToasts'
import { accountStoresClear } from '../../state/account/accountStores'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { AiPortraitPanel } from './AiPortraitPanel'
import { isUserPortraitUrl } from './portraitUrls'

// Done after each test, so a failing one does not leave its fake clock to the next.
afterEach(() => vi.useRealTimers())

const COVER = 'https://media.example/cover.png'
const RESULT = 'https://media.example/users/7/generated/new.png'
const PENDING = { jobId: 'job', status: 'pending' } as const
const portrait = (url: string | null) => ({ id: 'u1', gameId: 'g1', urlFrontCoverPortrait: url }) as UserGame

interface PanelOpen {
  answers: IpcAnswers['apiVantor']
  isTester?: boolean
  useSourceImageOnly?: boolean
}

/**
 * By default the player is a tester and the picture is named by address only, so the main button
 * reads "Tweak" from the start.
 */
async function panelOpen({ answers, isTester = true, useSourceImageOnly = true }: PanelOpen) {
  const core = ipcStandIn({
    apiAuth: { profileGet: () => ({ id: '1', betaFeatures: { library_front_cover_ai: isTester } }) as never },
    apiVantor: answers,
  })
  const onUserGameSynced = vi.fn()
  render(
    <>
      <AiPortraitPanel
        asset={{ id: 'a1', gameId: 'g1', url: COVER, gameTitle: 'Lighthouse' }}
        gameId="g1"
        seed={5}
        portraitUrlBeforeSession={null}
        useSourceImageOnly={useSourceImageOnly}
        onUserGameSynced={onUserGameSynced}
        onClose={() => undefined}
      />
      <AppToastHost />
    </>,
  )
  // Lets the profile answer arrive; before that `isAllowed` is null and the buttons ignore
  // presses.
  await act(async () => undefined)
  const promptWrite = (value: string) => fireEvent.change(screen.getByLabelText('Prompt'), { target: { value } })
  // Each recorded call is a list of arguments; the game id in first place is dropped.
  const requests = () => core.callsOf('apiVantor', 'userGamePortraitAiGenerate').map(([, request]) => request)
  return { core, onUserGameSynced, promptWrite, requests }
}

/**
 * Throws when no button has this name. While work runs the label is "Generating…", so waiting for
 * `button('Tweak')` also waits for the work to end.
 */
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })

test('a portrait is made from the cover, refined from the result, and made anew from the cover', async () => {
  const { core, onUserGameSynced, promptWrite, requests } = await panelOpen({
    answers: {
      userGamePortraitAiGenerate: () => portrait(RESULT),
      userGamePreferencesPatch: () => portrait(null),
    },
    useSourceImageOnly: false,
  })
  // With an empty prompt the button is disabled, so this press sends nothing.
  fireEvent.click(button('Generate'))
  expect(requests()).toEqual([])

  promptWrite('  more stars ')
  fireEvent.click(button('Generate'))
  // Pressed while the first request is under way; the list below must still hold a single request.
  fireEvent.click(button('Generating…'))
  await waitFor(() => button('Tweak'))
  expect(onUserGameSynced).toHaveBeenLastCalledWith(portrait(RESULT))
  const request = { mode: 'edit', prompt: 'more stars', seed: 5, n: 1 }
  // The source equals the asset's address and `useSourceImageOnly` is false, so the asset's id
  // goes along. The prompt arrives trimmed.
  expect(requests()).toEqual([{ ...request, sourceImage: COVER, sourceAssetId: 'a1' }])

  fireEvent.click(button('Tweak'))
  await waitFor(() => button('Tweak'))
  // The second round starts from the result, which is no asset, so `sourceAssetId` is absent.
  expect(requests()[1]).toEqual({ ...request, sourceImage: RESULT })

  fireEvent.click(screen.getByRole('tab', { name: 'Premium' }))
  // Written after the tab is pressed, because choosing a mode clears the prompt.
  promptWrite('oil')
  fireEvent.click(button('Delete & Retry'))
  await waitFor(() => expect(requests()).toHaveLength(3))
  // The cover from before the session, here null, is put back before the new request.
  expect(core.callsOf('apiVantor', 'userGamePreferencesPatch')).toEqual([['g1', { urlFrontCoverPortrait: null }]])
  // With no earlier cover the retry starts from the asset's picture again. A retry carries neither
  // `PREMIUM_OPTIONS` nor the asset's id, even in this mode.
  expect(requests()[2]).toEqual({ mode: 'openai', prompt: 'oil', seed: 5, n: 1, sourceImage: COVER })
  await waitFor(() => button('Tweak'))
})

// The last two jobs never reach an end: one stays in progress, the other's status read answers
// with an error, and both lead to the same text.
test.each([
  { job: { status: 'FAILED' }, text: 'Portrait AI request failed' },
  { job: { status: 'FAILED', errorMessage: 'No lighthouse' }, text: 'No lighthouse' },
  { job: { status: 'PROCESSING' }, text: /^Portrait AI is still processing/ },
  { job: { statusCode: 500, message: 'gone' }, text: /^Portrait AI is still processing/ },
])('a job that ends as $job tells the player why', async ({ job, text }) => {
  vi.useFakeTimers()
  const { promptWrite, onUserGameSynced } = await panelOpen({
    answers: { userGamePortraitAiGenerate: () => PENDING, userAiGenerationJobGet: () => job as never },
  })
  promptWrite('stars')
  fireEvent.click(button('Tweak'))
  // Moves the clock by 1,202,000 ms, 20 minutes and 2 seconds, so that the jobs without an end are
  // given up too.
  await act(() => vi.advanceTimersByTimeAsync(20 * 60_000 + 2000))
  // The text stands both in the panel and in a toast, so a query for a single match would throw.
  expect(screen.getAllByText(text).length).toBeGreaterThan(0)
  expect(button('Tweak').disabled).toBe(false)
  expect(onUserGameSynced).not.toHaveBeenCalled()
})

test('a job that ends after the player signed out changes nothing for the next one', async () => {
  vi.useFakeTimers()
  // The answer below reads this variable at each call, so changing it later changes what the next
  // poll gets.
  let status = 'PROCESSING'
  const { promptWrite, onUserGameSynced } = await panelOpen({
    answers: {
      userGamePortraitAiGenerate: () => PENDING,
      userAiGenerationJobGet: () => ({ id: 'job', status, resultUrl: RESULT }) as never,
      userGameGet: () => portrait(RESULT),
    },
  })
  promptWrite('stars')
  fireEvent.click(button('Tweak'))
  await act(() => vi.advanceTimersByTimeAsync(3000))
  // Falls between two polls: the guard taken at the press no longer holds when the job completes,
  // so neither the callback nor the success toast may follow.
  accountStoresClear()
  status = 'COMPLETED'
  await act(() => vi.advanceTimersByTimeAsync(3000))
  expect(onUserGameSynced).not.toHaveBeenCalled()
  expect(screen.queryByText('Portrait saved to your library')).toBeNull()
})

test('who is no beta tester can write, but not generate', async () => {
  const { promptWrite } = await panelOpen({ answers: {}, isTester: false })
  // The prompt is filled, so only the missing beta access can be what disables the button.
  promptWrite('stars')
  expect(screen.getByText(/AI generation is in limited beta/)).toBeTruthy()
  expect(button('Tweak').disabled).toBe(true)
})

// Letter case and backslashes do not matter for generated covers. The query is ignored, so
// `cover.png?from=users/7/generated/a.png` is not the player's own, and `users/generated/a.png`
// fails because no segment stands between the two folders.
test.each([
  ['https://media.example/data/Users/7/generated/a.png?x=1', true],
  ['data\\users\\7\\generated\\a.png', true],
  ['https://media.example/users/7/g1/frontCoverPortrait.WEBP?v=2', true],
  ['users/7/g1/frontcoverportrait.jpg#x', true],
  ['https://media.example/cover.png?from=users/7/generated/a.png', false],
  ['https://media.example/users/generated/a.png', false],
  ['https://media.example/users/7/g1/logo.png', false],
  [' ', false],
  [null, false],
])("%s is the player's own picture: %s", (url, isOwn) => {
  expect(isUserPortraitUrl(url)).toBe(isOwn)
})
