import { act, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter, Route, Routes, useLocation } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { QuizAnswer, QuizAttempt, QuizResult } from '../../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../../common/serviceAnswer'
import { accountStoresClear } from '../../../state/account/accountStores'
import { answerLater } from '../../../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../../../testing/ipcStandIn'
import { PlaylistProvider } from '../../player/PlaylistProvider'
import { useMusicQuizStore } from '../session/MusicQuizStore'
import { useLiveCheck } from './LibraryQuizQuestion'
import { LibraryQuizSessionPage } from './LibraryQuizSessionPage'

const question = (id: string) =>
  ({ id, trackFile: `https://music.example/${id}.wav`, gameId: id }) as QuizAttempt['questions'][0]
const attempt = {
  attemptId: 'one',
  systemCode: 'NES',
  editionId: null,
  questionCount: 2,
  timeLimitMs: 60_000,
  questions: [question('q1'), question('q2')],
  resumeAnswers: [],
} as QuizAttempt
const answered = (fields: Partial<QuizAnswer>): QuizAnswer => ({
  questionId: 'q1',
  guess: '',
  submitted: true,
  expectedTitle: 'Sonic',
  correct: false,
  matchPercent: 0,
  score: 0,
  elapsedMs: 10,
  ...fields,
})

let core: IpcStandIn
const answersSent = () => core.callsOf('apiVantor', 'musicQuizAnswer').map(([, body]) => body as { guess: string })

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  vi.spyOn(console, 'log').mockImplementation(() => {})
  // No tune ever loads here.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      musicQuizAnswer: (_, { questionId, guess, elapsedMs }) =>
        answered({ questionId, guess, elapsedMs, correct: guess === 'Sonic' }),
      musicQuizMcChoices: (_, questionId) => ({ questionId, choices: [{ title: 'Sonic' }, { title: 'Tetris' }] }),
      musicQuizAutocomplete: () => ({ suggestions: [{ id: '1', title: 'Sonic' }] }),
    },
  })
  accountStoresClear()
})
afterEach(() => void vi.useRealTimers())

let path: string
function PathWatch() {
  const { pathname, search } = useLocation()
  path = pathname + search
  return null
}
function pageOpen(key = 'NES', started: QuizAttempt | null = attempt) {
  if (started) useMusicQuizStore.getState().quizStart(started)
  render(
    <MemoryRouter initialEntries={[`/library/quizes/${key}`]}>
      <PlaylistProvider>
        <PathWatch />
        <Routes>
          <Route path="/library/quizes/:quizId" element={<LibraryQuizSessionPage />} />
          <Route path="*" element="Elsewhere" />
        </Routes>
      </PlaylistProvider>
    </MemoryRouter>,
  )
  return userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
}
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

test.each([
  ['SNES', '/library/quizes'],
  ['edition-weekly', '/library/music/?tab=quiz'],
])('without a quiz, the address of %s leads to %s', (key, exit) => {
  pageOpen(key, null)
  expect(path).toBe(exit)
})

test('the clock ends a question once, with an empty answer', async () => {
  pageOpen()
  await pass(29_800)
  expect(screen.getByText('Unlocks in 1s')).toBeTruthy()
  await pass(500)
  expect(screen.getByRole('button', { name: 'Tetris' })).toBeTruthy()
  await pass(30_000)
  expect(screen.getByRole('heading', { name: "Time's up" })).toBeTruthy()
  await pass(5000)
  expect(answersSent()).toEqual([{ questionId: 'q1', guess: '', elapsedMs: 60_000 }])
})

test('when the time runs out while an answer is on its way, no other one follows', async () => {
  const late = answerLater<QuizAnswer>()
  core.answersAdd({ apiVantor: { musicQuizAnswer: late.answer } })
  const user = pageOpen()
  await pass(58_000)
  await user.type(screen.getByLabelText('Guess game title'), 'Sonic{Enter}')
  await pass(4000)
  await act(async () => late.resolve(answered({ guess: 'Sonic', correct: true })))
  expect(await screen.findByText('Correct!')).toBeTruthy()
  expect(answersSent()).toHaveLength(1)
})

test('a press too much skips no verdict, and is no answer to the next question', async () => {
  const user = pageOpen()
  await user.type(screen.getByLabelText('Guess game title'), 'Sonic{Enter}')
  await screen.findByText('Correct!')
  await user.keyboard('{Enter}')
  expect(screen.getByText('Correct!')).toBeTruthy()
  await pass(400)
  await user.keyboard('{Enter}{Enter}')
  await user.click(screen.getByRole('button', { name: 'Give up' }))
  await pass(500)
  expect(screen.getByText('Now playing — question 2 of 2')).toBeTruthy()
  expect(answersSent()).toHaveLength(1)
})

test('titles are suggested from five letters on, once the player pauses, and not for a title that was picked', async () => {
  const user = pageOpen()
  const field = screen.getByLabelText('Guess game title')
  const asked = () => core.callsOf('apiVantor', 'musicQuizAutocomplete')
  await user.type(field, 'soni')
  await pass(1000)
  expect(asked()).toEqual([])
  await user.type(field, 'c')
  await pass(150)
  expect(asked()).toEqual([])
  await pass(200)
  expect(asked()).toEqual([['NES', { q: 'sonic', limit: 12 }]])
  await user.click(screen.getByRole('button', { name: 'Sonic' }))
  await pass(1000)
  expect(asked()).toHaveLength(1)
  expect((field as HTMLInputElement).value).toBe('Sonic')
})

test('choices that could not be loaded are asked for again', async () => {
  core.answersAdd({ apiVantor: { musicQuizMcChoices: () => ({ statusCode: 500 }) } })
  pageOpen()
  await pass(30_200)
  expect(screen.getByText('Could not load multiple-choice.')).toBeTruthy()
  core.answersAdd({
    apiVantor: { musicQuizMcChoices: (_, questionId) => ({ questionId, choices: [{ title: 'A' }, { title: 'B' }] }) },
  })
  await pass(2100)
  expect(screen.getByRole('button', { name: 'B' })).toBeTruthy()
})

test('a quiz that cannot be ended keeps its question, and the player can leave it', async () => {
  core.answersAdd({ apiVantor: { musicQuizFinish: () => SERVICE_FAILURE_FALLBACK } })
  const user = pageOpen('NES', { ...attempt, resumeAnswers: [answered({}), answered({ questionId: 'q2' })] })
  await pass(400)
  const finish = () => user.click(screen.getByRole('button', { name: 'Finish quiz' }))
  await finish()
  expect(await screen.findByText('The online service does not answer.')).toBeTruthy()

  const result = { attemptId: 'one', systemCode: 'NES', questionCount: 2, correctCount: 0, totalScore: 12.5 }
  const finished = {
    ...result,
    totalElapsedMs: 20,
    unlocksAwarded: 0,
    answers: [answered({ matchPercent: 70.933456 })],
  } as QuizResult
  core.answersAdd({ apiVantor: { musicQuizFinish: () => finished } })
  await finish()
  expect(await screen.findByText('No new achievements this session.')).toBeTruthy()
  // The service does not round.
  expect(screen.getByText('71% match')).toBeTruthy()
  expect(screen.getByText('13')).toBeTruthy()

  core.answersAdd({ apiVantor: { musicQuizFinish: () => ({ statusCode: 404, message: 'Quiz attempt not found' }) } })
  act(() => useMusicQuizStore.getState().quizStart(attempt))
  await user.click(screen.getByRole('button', { name: 'End session' }))
  await user.click(screen.getAllByRole('button', { name: 'End session' }).at(-1)!)
  expect(await screen.findByText('Quiz attempt not found')).toBeTruthy()
  await user.click(screen.getByRole('button', { name: 'Leave without results' }))
  await waitFor(() => expect(path).toBe('/library/quizes'))
})

test('where it is switched on, a guess is judged while the player types', async () => {
  const check = vi.fn()
  const { rerender } = renderHook((guess: string) => useLiveCheck(guess, true, check, true), { initialProps: 'S' })
  await pass(300)
  rerender('So')
  await pass(100)
  rerender('Son')
  await pass(150)
  expect(check).not.toHaveBeenCalled()
  await pass(150)
  expect(check).toHaveBeenCalledTimes(1)
})
