import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter, Route, Routes, useLocation } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { MusicQuizSummary, QuizAttempt, QuizEdition, Track } from '../../../../common/records'
import type { ServiceAnswer } from '../../../../common/serviceAnswer'
import { answerLater } from '../../../testing/answerLater'
import { ipcStandIn } from '../../../testing/ipcStandIn'
import { PlaylistProvider, usePlaylist } from '../../player/PlaylistProvider'
import type { PlaylistValue } from '../../player/playlistPlayer'
import { MusicQuizSection } from './MusicQuizSection'

const edition = { editionId: 'e', periodKey: 'day', questionCount: 8, attempt: null } as QuizEdition
const attempt = {
  attemptId: 'a',
  systemCode: 'NES',
  editionId: 'e',
  questions: [{ id: 'q1' }],
  resumeAnswers: [],
} as unknown as QuizAttempt

let started: ReturnType<typeof answerLater<ServiceAnswer<QuizAttempt>>>
let player: PlaylistValue
let path: string
function Watch() {
  player = usePlaylist()
  path = useLocation().pathname
  return null
}

beforeEach(async () => {
  started = answerLater()
  ipcStandIn({
    apiVantor: {
      albumTrackRatingGet: () => ({ rating: null }),
      musicQuizzesGet: () => [],
      musicQuizEditionDailyCurrentGet: () => edition,
      musicQuizEditionWeeklyCurrentGet: () => ({ statusCode: 500, message: 'Out of order' }),
      musicQuizEditionPersonalWeeklyCurrentGet: () => ({ ...edition, eligible: false }),
      musicQuizEditionDailyStart: started.answer,
    },
  })
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

async function dailyPress() {
  const { rerender } = render(<Screen isShown />)
  act(() => void player.playlistTrackAdd({ id: 'tune', file: 'https://music.example/tune.wav' } as Track))
  await userEvent.click(await screen.findByRole('button', { name: 'Play: Daily Quiz' }))
  return rerender
}
const Screen = ({ isShown }: { isShown: boolean }) => (
  <MemoryRouter>
    <PlaylistProvider>
      <Watch />
      <Routes>
        <Route path="/" element={isShown && <MusicQuizSection />} />
        <Route path="*" element="Elsewhere" />
      </Routes>
    </PlaylistProvider>
  </MemoryRouter>
)

test('a refused quiz leaves the music alone, and one that starts takes its place', async () => {
  await dailyPress()
  await act(async () => started.resolve({ statusCode: 400, message: 'Not today' }))
  expect(await screen.findByText('Not today')).toBeTruthy()
  expect([path, player.playlist.length]).toEqual(['/', 1])

  started = answerLater()
  started.resolve(attempt)
  ipc.apiVantor.musicQuizEditionDailyStart = started.answer
  await userEvent.click(screen.getByRole('button', { name: 'Play: Daily Quiz' }))
  await waitFor(() => expect(path).toBe('/library/quizes/edition-daily'))
  expect(player.playlist).toEqual([])
})

test('why a quiz was refused stands on that screen only, also when the refusal comes late', async () => {
  const refused = { statusCode: 400, message: 'No tracks' }
  const quizStart = vi.fn<() => Promise<ServiceAnswer<QuizAttempt>>>(async () => refused)
  const systems = async () => [{ code: 'NES', title: 'NES' } as MusicQuizSummary]
  Object.assign(ipc.apiVantor, { musicQuizzesGet: systems, musicQuizStart: quizStart })
  const { rerender } = render(<Screen isShown />)
  await userEvent.click(await screen.findByRole('button', { name: /^NES/ }))
  const start = () => userEvent.click(screen.getByRole('button', { name: /^Start/ }))
  await start()
  await screen.findByText('No tracks')

  const reopen = () => {
    rerender(<Screen isShown={false} />)
    rerender(<Screen isShown />)
  }
  reopen()
  expect(screen.queryByText('No tracks')).toBeNull()
  const late = answerLater<ServiceAnswer<QuizAttempt>>()
  quizStart.mockImplementation(late.answer)
  await start()
  reopen()
  await act(async () => late.resolve(refused))
  expect(screen.queryByText('No tracks')).toBeNull()
})

test.each([
  ['', '2026-03-01T23:59:50Z'],
  [' of the service, where this clock is ahead', '2026-03-02T00:05:00Z'],
])('a quiz that was played today can be played again after midnight UTC%s', async (_, openedAt) => {
  vi.useFakeTimers({ now: new Date(openedAt), shouldAdvanceTime: true })
  const played = {
    ...edition,
    periodKey: '2026-03-01',
    attempt: { attemptId: 'a', status: 'COMPLETED' },
  } as QuizEdition
  const midnight = Date.now() + 10_000
  ipc.apiVantor.musicQuizEditionDailyCurrentGet = async () =>
    Date.now() < midnight ? played : { ...edition, periodKey: '2026-03-02' }
  render(<Screen isShown />)
  await screen.findByRole('button', { name: 'View results: Daily Quiz' })
  await act(() => vi.advanceTimersByTimeAsync(70_000))
  screen.getByRole('button', { name: 'Play: Daily Quiz' })
  vi.useRealTimers()
})

test('a quiz that starts late does not call the player back from another screen', async () => {
  const rerender = await dailyPress()
  rerender(<Screen isShown={false} />)
  await act(async () => started.resolve(attempt))
  expect([path, player.playlist.length]).toEqual(['/', 1])
})
