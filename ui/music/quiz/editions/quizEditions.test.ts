import { expect, test } from 'vitest'
import { editionCardLook } from './editionCardLook'
import { quizEditionDailyNormalize, quizEditionPersonalNormalize } from './quizEditions'

const edition = { editionId: 'e', periodKey: '2026-01-01', questionCount: 8 }
const completed = { attemptId: 'a', status: 'COMPLETED', score: 75, answersCorrect: 6 }

test.each([
  [quizEditionDailyNormalize, { ...edition, attempt: null }, 'Play', '8 tracks · name the tune'],
  [
    quizEditionDailyNormalize,
    { ...edition, attempt: { status: 'IN_PROGRESS' } },
    'Continue',
    '8 tracks · name the tune',
  ],
  [quizEditionDailyNormalize, { ...edition, attempt: completed }, 'View results', '75% · 6/8 correct'],
  [quizEditionDailyNormalize, { ...edition, editionId: '' }, 'Locked', 'Daily edition is not available yet.'],
  [quizEditionDailyNormalize, { statusCode: 503, message: ['a', 'b'] }, 'Locked', 'a, b'],
  [quizEditionDailyNormalize, { statusCode: 503 }, 'Locked', 'Request failed (503)'],
  [
    quizEditionDailyNormalize,
    { message: 'An error occurred', error: true },
    'Locked',
    'The online service does not answer.',
  ],
  [
    quizEditionPersonalNormalize,
    { eligible: false, reason: 'insufficient_library', minLibraryGames: 6, libraryGameCount: 2 },
    'Locked',
    'Add 6 library games with soundtracks (2 ready).',
  ],
  [
    quizEditionPersonalNormalize,
    { eligible: false, reason: 'insufficient_level' },
    'Locked',
    'Reach level 10 to unlock Your Quiz.',
  ],
  [quizEditionPersonalNormalize, { eligible: true, periodKey: 'w' }, 'Play', '12 tracks · name the tune'],
])('%o of %o offers "%s": %s', (normalize, reply, action, status) => {
  expect(editionCardLook(normalize(reply))).toMatchObject({ action, status })
})
