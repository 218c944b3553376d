/*
 * Runs one service for the whole file and calls it over HTTP as several accounts, checking radio
 * stations, track ratings, album requests, quizzes and quiz editions. The service reads its time
 * from a variable that the tests can move, so results that depend on the clock can be compared
 * exactly. What one test stores stays there for the next, and a test that moves the clock has to
 * set it back. The last two tables call the guess judge and the week key directly, without the
 * service.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { QuizAttempt } from '../../../common/records'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'
import { guessJudge } from './guesses'
import { weekKey } from './quizEditions'

let service: ServiceForTests
/**
 * The service gets a function that reads this variable, not the date itself, so a new value here
 * counts from the next request on.
 */
let now = new Date('2026-05-01T12:00:00Z')
beforeAll(async () => {
  service = await serviceForTests({ now: () => now })
})
afterAll(() => service.stop())

// Unlike the demo player, this one has not begun any quiz.
const token = 'dev-admin'
/**
 * Gives the body alone and drops the status. Where a refusal is expected, the tests use
 * service.call instead.
 */
const post = async (path: string, body: Record<string, unknown> = {}, of = token) =>
  (await service.call('POST', path, { token: of, body })).body
/**
 * The questions of an attempt carry a game id but no game title, so the right answer has to be
 * looked up through the game.
 */
const titleOf = async (gameId: string) => (await service.get(`/account/games/${gameId}`, {}, token)).title

test('a station plays on by the clock, for everybody at the same place', async () => {
  const station = async () => (await service.get('/account/playlists/radios/SNES/tracks')) as never
  const { tracks, playback } = (await station()) as { tracks: { duration: number }[]; playback: never }
  // The sum of all durations is one full round of the station. The radio list must report the same
  // length.
  const length = tracks.reduce((sum, track) => sum + track.duration, 0)
  const radios = await service.get('/account/playlists/radios', { scope: 'system' })
  const radio = radios.find((playlist: { slug: string }) => playlist.slug === 'radio-snes')
  expect(radio).toMatchObject({ trackCount: tracks.length, duration: length, nowPlaying: playback })

  const start = now
  // Exactly one round later the remainder of the clock by the length is the same, so the same
  // track must be at the same second.
  now = new Date(start.getTime() + length * 1000)
  expect(await station()).toMatchObject({ playback })
  // After 45 seconds the place must have moved, and the broadcast list and the station itself must
  // still agree on it.
  now = new Date(start.getTime() + 45_000)
  const { items } = await service.get('/account/playlists/radios/broadcast', { scope: 'system' })
  const moved = items.find((item: { playlistId: string }) => item.playlistId === radio.id).nowPlaying
  expect(moved).not.toMatchObject(playback)
  expect(await station()).toMatchObject({
    playback: { trackIndex: moved.trackIndex, offsetSec: moved.offsetSec },
  })
  // The edition test below expects the day 2026-05-01, so the clock has to go back.
  now = start
})

test('the player’s own station is among "all" and plays real sound', async () => {
  const token = 'dev-player'
  const names = async (of: string, scope: string) =>
    (await service.get('/account/playlists/radios', { scope, includePromoted: 1 }, of)).map(
      (playlist: { name: string }) => playlist.name,
    )
  const others = ['Vantor Radio', 'Boss Room Favorites', 'Night Bus Tapes']
  const all = [...(await names(token, 'system')), ...others, 'Late Hours']
  // Both lists are sorted because the service orders by priority, which is not what is tested
  // here.
  expect((await names(token, 'all')).sort()).toEqual(all.sort())
  // A station of a player that is not promoted stays hidden from other accounts.
  expect(await names('dev-new', 'all')).not.toContain('Late Hours')

  const radios = await service.get('/account/playlists/radios', { scope: 'all', includePromoted: 1 }, token)
  const tracksOf = async (name: string) => {
    const { id } = radios.find((playlist: { name: string }) => playlist.name === name)
    return service.get(`/account/playlists/${id}/radio-tracks`, {}, token)
  }
  // Without a place on air the key is left out altogether, not sent as null.
  expect(await tracksOf('Night Bus Tapes')).not.toHaveProperty('playback')
  // The first track of this station has no file and the second has one, so both cases are met.
  const [silent, track] = (await tracksOf('Late Hours')).tracks
  expect(silent.file).toBe(null)
  // The first 44 bytes are the header of a plain WAV file. Status 206 shows that the range was
  // respected.
  const response = await fetch(track.file, { headers: { Range: 'bytes=0-43' } })
  const header = Buffer.from(await response.arrayBuffer())
  expect([response.status, header.toString('latin1', 0, 4)]).toEqual([206, 'RIFF'])
  // Byte 40 holds the size of the sound data and byte 28 the bytes per second, so their quotient
  // is the length in seconds.
  expect(header.readUInt32LE(40) / header.readUInt32LE(28)).toBe(track.duration)

  const path = `/account/albums/tracks/${track.id}/rating`
  // The order matters: the second value replaces a stored rating, and null then has to remove one
  // that exists.
  for (const rating of ['LIKE', 'DISLIKE', null]) {
    await service.call('PUT', path, { token, body: { rating } })
    expect(await service.get(path, {}, token)).toEqual({ rating })
  }
  const gameId = track.album.game.id
  expect((await service.get(`/account/games/${gameId}/albums`)).at(0).tracks).toContainEqual(
    expect.objectContaining({ id: track.id }),
  )
  const requests = `/account/games/${gameId}/album-requests`
  expect(await service.get(requests)).toBe(null)
  // The second request must replace the first, as one is kept for each account and game.
  for (const url of ['https://a.example/', 'https://b.example/'])
    expect(await post(requests, { url }, 'dev-new')).toEqual({ url, status: 'PENDING' })
  expect(await service.get(requests)).toEqual({ url: 'https://b.example/', status: 'PENDING' })
})

test('a quiz judges guesses, halves what was picked from choices, and keeps its result', async () => {
  const [quiz] = await service.get('/quizzes/music/systems', {}, token)
  const attempt: QuizAttempt = await post(`/quizzes/music/${quiz.code}/start`, { questionCount: 4 })
  const path = `/quizzes/music/${attempt.attemptId}`
  expect(attempt).toMatchObject({ systemCode: quiz.code, editionId: null, questionCount: 4, resumeAnswers: [] })
  const [first, second, third] = attempt.questions
  const answer = (questionId: string, guess: string, elapsedMs: number, more = {}) =>
    post(`${path}/answer`, { questionId, guess, elapsedMs, ...more })

  // A check stores nothing, which is why the same question can still be answered properly below.
  const looked = await answer(first!.id, 'wrong', 10, { checkOnly: true })
  expect(looked).toMatchObject({ submitted: false, correct: false, expectedTitle: '' })
  const right = await titleOf(first!.gameId)
  expect(await answer(first!.id, right.toLowerCase(), 5000)).toMatchObject({ correct: true, score: 1 })
  // The first answer stands: the later guess and its 6000 ms are ignored.
  expect(await answer(first!.id, 'another try', 6000)).toMatchObject({ correct: true, elapsedMs: 5000 })

  const expected = await titleOf(second!.gameId)
  // Fetching the choices is what marks this question, so it has to come before the answer.
  const { choices } = await service.get(`${path}/mc/${second!.id}`, {}, token)
  expect(new Set(choices.map((choice: { title: string }) => choice.title)).size).toBe(4)
  expect(choices).toContainEqual({ title: expected })
  // 30,000 ms is the first moment at which an answer after seen choices counts half.
  expect(await answer(second!.id, expected, 30_000)).toMatchObject({ score: 0.5 })
  expect(await answer(third!.id, '', 60_000)).toMatchObject({ correct: false, score: 0, submitted: true })
  const { suggestions } = await service.get(`/quizzes/music/${quiz.code}/autocomplete`, { q: 'super' }, token)
  expect(suggestions).not.toEqual([])

  expect((await service.call('GET', `${path}/results`, { token })).status).toBe(404)
  const result = await post(`${path}/finish`)
  // The scores 1, 0.5, 0 and 0 over four questions give 100 * 1.5 / 4 = 37.5, and the times 5000 +
  // 30,000 + 60,000 give 95,000.
  expect(result).toMatchObject({ correctCount: 2, totalScore: 37.5, totalElapsedMs: 95_000, unlocksAwarded: 1 })
  // Three questions were answered, but the fourth is listed too, as not submitted.
  expect(result.answers).toHaveLength(4)
  expect(await service.get(`${path}/results`, {}, token)).toEqual(result)
  expect((await service.call('GET', `${path}/results`)).status).toBe(404)
})

test('an edition is the same for everybody, goes on where it was left, and can be begun anew', async () => {
  const current = () => service.get('/quizzes/music/editions/daily/current', {}, token)
  expect(await current()).toMatchObject({ periodKey: '2026-05-01', questionCount: 8, attempt: null })
  const start = (of: string) => post('/quizzes/music/editions/daily/start', {}, of)
  const attempt = await start(token)
  // The edition's id is the seed of the draw, so two accounts get equal questions in equal order.
  expect((await start('dev-new')).questions).toEqual(attempt.questions)
  await post(`/quizzes/music/${attempt.attemptId}/answer`, { questionId: 'q1', guess: 'x', elapsedMs: 1 })
  expect(await start(token)).toMatchObject({ attemptId: attempt.attemptId, resumeAnswers: [{ questionId: 'q1' }] })
  expect((await current()).attempt).toEqual({ attemptId: attempt.attemptId, status: 'IN_PROGRESS' })
  await post(`/quizzes/music/${attempt.attemptId}/finish`)
  // One of eight questions was answered, yet the total counts all eight.
  expect((await current()).attempt).toMatchObject({ status: 'COMPLETED', score: 0, answersTotal: 8 })
  const again = await post(`/quizzes/music/${attempt.attemptId}/restart`)
  expect(again).toMatchObject({ editionId: attempt.editionId, questions: attempt.questions, resumeAnswers: [] })
  expect((await current()).attempt).toEqual({ attemptId: again.attemptId, status: 'IN_PROGRESS' })

  const personal = '/quizzes/music/editions/weekly/personal'
  // The level is tested before the library, so this reason comes first whatever the account owns.
  expect(await service.get(`${personal}/current`)).toMatchObject({ eligible: false, reason: 'insufficient_level' })
  expect((await service.call('POST', `${personal}/start`)).status).toBe(400)
  expect((await post(`${personal}/start`)).questions).toHaveLength(12)
})

// The third row swaps two letters, which costs 2 of 11 and leaves about 81.8 percent, just above
// the 80 needed. The second row differs by a single character, but that is a digit, so it fails
// all the same.
test.each([
  ['mega man ii', 'Mega Man 2', true],
  ['Mega Man 3', 'Mega Man 2', false],
  ['castelvania', 'Castlevania', true],
  ['', 'Castlevania', false],
])('the guess "%s" for "%s": %s', (guess, title, correct) => {
  expect(guessJudge(guess, title).correct).toBe(correct)
})

// The last two rows cross a year: the Monday 2024-12-30 has its Thursday in 2025, and the Sunday
// 2027-01-03 has its Thursday on 2026-12-31.
test.each([
  ['2026-05-01', '2026-W18'],
  ['2024-12-30', '2025-W01'],
  ['2027-01-03', '2026-W53'],
])('%s lies in the week %s', (day, week) => {
  // The last second of the day shows that the time of day does not push a date into the next week.
  expect(weekKey(new Date(`${day}T23:59:59Z`))).toBe(week)
})
