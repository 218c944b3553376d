/*
 * Checks the quiz's result helpers with plain values, then drives a whole quiz through the real
 * screens with key presses. The helper tests sit on the exact borders of ranks, verdicts and the
 * system ranking. The long test opens the program with stubbed backend calls and depends on its
 * order: the choice of a quiz, a typed answer, the verdict, the second question with choices, the
 * dialog for leaving, and two steps back. Fake time is moved on between presses, because a press
 * that comes too soon after a change of view is meant to be ignored.
 */
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { QuizAttempt, QuizResult } from '../../../../common/records'
import { programOpen } from '../../../testing/programOpen'
import { useMusicQuizStore } from '../../quiz/session/MusicQuizStore'
import { quizRankFor } from './quizRankFor'
import { accuracyBySystem, answerVerdictOf } from './quizResultsBySystem'
import { quizSystemLabel } from './quizSystemLabel'

// Each row sits at an edge. 79 is one short of the A row, so it stays B and names 80 as its next
// threshold; 34 falls through to the last row and names 35. At 100 the first row matches and no
// row stands above it, hence null.
test.each([
  [100, 'S', 'Grandmaster', null],
  [79, 'B', 'Adept', 80],
  [34, 'E', 'Novice', 35],
])('%i %% is rank %s, %s', (accuracy, letter, name, nextThreshold) => {
  expect(quizRankFor(accuracy)).toMatchObject({ letter, name, nextThreshold })
})

// 70 is the lowest percentage that still counts as close. The guess of one blank shows that a
// guess is trimmed before it is judged, so it is skipped and not missed.
test.each([
  [{ correct: false, guess: 'x', matchPercent: 70 }, 'Close'],
  [{ correct: false, guess: 'x', matchPercent: 69 }, 'Missed'],
  [{ correct: false, guess: ' ', matchPercent: 0 }, 'Skipped'],
])('%o counts as %s', (answer, verdict) => {
  expect(answerVerdictOf(answer as never)).toBe(verdict)
})

// PS1 has two answers and leads. The other four systems have one each and are ordered by label, so
// "Nes" comes fifth and is cut off.
test('the systems of most answers come first, at most four', () => {
  const answers = ['NES', 'PS1', 'PS1', 'GB', 'SMS', 'COMMODORE_64'].map((systemCode, at) => ({
    systemCode,
    correct: at === 1,
  }))
  const systems = accuracyBySystem({ answers, systemCode: 'NES' } as unknown as QuizResult)
  expect(systems.map(({ name }) => name)).toEqual(['PlayStation', 'Commodore 64', 'Game Boy', 'Master System'])
  // Index 1 is the first of the two PS1 answers and the one correct answer of all, which gives 1
  // of 2, or 50 percent.
  expect(systems[0]).toMatchObject({ accuracy: 50, total: 2 })
  expect(quizSystemLabel('NES')).toBe('Nes')
})

const question = (id: string) =>
  ({ id, trackFile: `https://music.example/${id}.wav`, gameId: id }) as QuizAttempt['questions'][0]
/**
 * Two questions are the least that let the test see both the keyboard, on the first, and the
 * choices that replace it, on the second.
 */
const attempt = {
  attemptId: 'one',
  systemCode: 'NES',
  questions: [question('q1'), question('q2')],
  resumeAnswers: [],
} as unknown as QuizAttempt

test('a quiz is chosen, answered letter by letter and left without keyboard or mouse', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  // No tune ever loads here.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { core } = await programOpen({
    path: '/bigPicture/quizes',
    stored: { TOKEN: 'good' },
    answers: {
      'toggle-full-screen': () => undefined,
      apiBase: { eventCreate: () => ({}) as never },
      apiVantor: {
        accountAchievementsEvaluate: () => ({}) as never,
        musicQuizzesGet: () => [{ code: 'NES', title: 'NES', eligibleTrackCount: 2 }] as never,
        musicQuizStart: () => attempt,
        musicQuizMcChoices: (_, questionId) => ({ questionId, choices: [{ title: 'Quest' }, { title: 'Tetris' }] }),
        // Any guess is judged wrong, so the verdict on screen is "Incorrect" whatever was typed.
        musicQuizAnswer: (_, { questionId, guess }) =>
          ({
            questionId,
            guess,
            submitted: true,
            correct: false,
            expectedTitle: 'Quest',
            score: 0,
            elapsedMs: 10,
          }) as never,
        // Finishing fails on purpose: the test later expects this message on the screen and checks
        // that the player can still go back from there.
        musicQuizFinish: () => ({ statusCode: 404, message: 'Quiz attempt not found' }),
      },
    },
  })
  const user = userEvent.setup({ delay: null })
  await screen.findByLabelText('NES')
  // Fake time starts once the page has loaded. It also runs along with real time, since the
  // `findBy` queries would otherwise wait on a clock that stands still.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  // Registered as a clean-up so that real timers return even when an expectation below fails.
  onTestFinished(() => void vi.useRealTimers())
  await user.keyboard('{Enter}')
  await screen.findByText('Now playing — Question 1 of 2')
  // The second press on the quiz writes no letter.
  await user.keyboard('{Enter}')
  // The wait separates the ignored press from the ones that count; without it the Q below would be
  // swallowed too.
  await act(() => vi.advanceTimersByTimeAsync(400))
  // Q, then W beside it; from there down to SUBMIT.
  await user.keyboard('{Enter}{ArrowRight}{Enter}')
  expect(screen.getByText('QW')).toBeTruthy()
  await user.keyboard('{ArrowLeft}{ArrowLeft}{ArrowDown}{ArrowDown}{ArrowDown}{Enter}')
  expect(await screen.findByText('Incorrect')).toBeTruthy()
  // The single recorded call proves that the early second press wrote no letter: the guess is "QW"
  // and not "QQW".
  expect(core.callsOf('apiVantor', 'musicQuizAnswer')).toMatchObject([['one', { questionId: 'q1', guess: 'QW' }]])

  // Nor does the second press on SUBMIT skip the verdict.
  await user.keyboard('{Enter}')
  expect(screen.getByText('Incorrect')).toBeTruthy()
  await act(() => vi.advanceTimersByTimeAsync(400))

  // A press that was meant for a letter does nothing when the choices have just taken the keyboard's place.
  await user.keyboard('{Enter}')
  await screen.findByText('Now playing — Question 2 of 2')
  // A little over 30 seconds without an answer brings up the choices for the second question.
  await act(() => vi.advanceTimersByTimeAsync(30_200))
  expect(screen.getByText('Tetris')).toBeTruthy()
  await user.keyboard('{Enter}{Escape}')
  // Still one call, the one for the first question: Enter picked no choice, and Escape opened no
  // dialog.
  expect(core.callsOf('apiVantor', 'musicQuizAnswer')).toHaveLength(1)
  expect(screen.queryByRole('dialog')).toBeNull()

  // After a further second the same Escape is accepted and asks whether to leave.
  await act(() => vi.advanceTimersByTimeAsync(1000))
  await user.keyboard('{Escape}')
  expect(screen.getByRole('dialog', { name: 'End this session?' })).toBeTruthy()
  await user.keyboard('{ArrowRight}{Enter}')
  expect(await screen.findByText('Quiz attempt not found')).toBeTruthy()
  await user.keyboard('{Escape}')
  await waitFor(() => expect(window.location.pathname).toBe('/bigPicture/quizes'))
  await user.keyboard('{Escape}')
  await waitFor(() => expect(window.location.pathname).toBe('/bigPicture'))
  // The quiz store lives outside the components, so its state would outlast this test if it were
  // not reset.
  act(() => useMusicQuizStore.getState().reset())
})
