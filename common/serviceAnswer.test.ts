import { describe, expect, test } from 'vitest'
import {
  apiErrorMessageGet,
  apiListOrThrow,
  apiResultOrThrow,
  isServiceFailure,
  isSessionExpired,
  SERVICE_FAILURE_FALLBACK,
  SESSION_EXPIRED,
  serviceContentOrThrow,
  throwIfApiError,
} from './serviceAnswer'

const refusal = { statusCode: 400, message: ['a', 3 as never, 'b'], error: 'Bad Request' }

test.each([
  { name: 'a lost connection', answer: SERVICE_FAILURE_FALLBACK, isFailure: true },
  { name: 'an ended session', answer: SESSION_EXPIRED, isFailure: true },
  { name: 'a refusal', answer: refusal, isFailure: true },
  { name: 'no answer', answer: undefined, isFailure: true },
  { name: '"there is none"', answer: null, isFailure: false },
  { name: 'a message alone', answer: { message: 'A mail is on its way' }, isFailure: false },
  { name: 'an empty list', answer: [], isFailure: false },
  { name: 'a text', answer: 'game-1', isFailure: false },
])('$name is a failure: $isFailure', ({ answer, isFailure }) => {
  expect(isServiceFailure(answer)).toBe(isFailure)
  expect(isSessionExpired(answer)).toBe(answer === SESSION_EXPIRED)
  const raising = () => throwIfApiError(answer)
  isFailure ? expect(raising).toThrow() : expect(raising).not.toThrow()
})

describe('texts of failures', () => {
  test.each([
    { answer: refusal, text: 'a; b' },
    { answer: { statusCode: 500, message: '' }, text: 'fallback' },
    { answer: { message: 'refused' }, text: 'refused' },
    { answer: { id: null, message: 'hello' }, text: null },
    { answer: { data: [], message: 'hello' }, text: null },
    { answer: { error: 'x' }, text: 'fallback' },
    { answer: undefined, text: 'fallback' },
    { answer: 'text', text: 'fallback' },
    { answer: [], text: null },
  ])('$answer gives $text', ({ answer, text }) => {
    expect(apiErrorMessageGet(answer, 'fallback')).toBe(text)
  })

  test('what is raised names the reason', () => {
    expect(() => throwIfApiError(refusal)).toThrow('a, b')
    expect(() => throwIfApiError({ statusCode: 500 })).toThrow('Request failed')
    expect(() => apiResultOrThrow(SERVICE_FAILURE_FALLBACK, 'fallback')).toThrow('An error occurred')
    expect(() => apiResultOrThrow({ statusCode: 500, message: '' }, 'fallback')).toThrow('fallback')
  })
})

test('a list comes bare or as the data of a page, and is never made up', () => {
  expect(apiListOrThrow([1], 'fallback')).toEqual([1])
  expect(apiListOrThrow({ data: [1] }, 'fallback')).toEqual([1])
  expect(() => apiListOrThrow({} as never, 'fallback')).toThrow('fallback')
  expect(() => apiListOrThrow(refusal, 'fallback')).toThrow('a; b')
})

test('content is a list, a page or a record with an id', () => {
  for (const content of [[], { data: [], total: 0 }, { id: 'file-1' }]) {
    expect(serviceContentOrThrow(content, 'fallback')).toBe(content)
  }
  for (const empty of [{}, { id: '' }, null, 'text']) {
    expect(() => serviceContentOrThrow(empty, 'fallback')).toThrow('fallback')
    // An answer has come: nobody may read that there was none.
    expect(() => serviceContentOrThrow(empty)).toThrow('unexpected answer')
  }
})
