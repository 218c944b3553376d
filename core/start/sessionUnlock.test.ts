import { expect, test, vi } from 'vitest'
import { sessionUnlock } from './sessionUnlock'

test.each([
  { name: 'nobody is asked when the key comes', keys: [true], answers: [], asked: 0 },
  { name: 'the player tries again until it comes', keys: [false, false, true], answers: [0, 0], asked: 2 },
  { name: 'he signs in anew', keys: [false], answers: [1], asked: 1 },
  { name: 'he closes the message', keys: [false], answers: [null], asked: 1 },
  { name: 'no message can be shown', keys: [false], answers: [], asked: 1 },
])('the start waits for the key of the session: $name', async ({ keys, answers, asked }) => {
  const messageBoxShow = vi.fn(async () => {
    if (!answers.length) throw new Error('The browser did not open a window.')
    return answers.shift() as number | null
  })
  const secretsUnlock = vi.fn(async () => keys.shift()!)
  await sessionUnlock({ secretsUnlock, hasSealedSecrets: true, isSessionSealed: true }, { messageBoxShow })
  expect([messageBoxShow.mock.calls.length, keys]).toEqual([asked, []])
})

test.each([
  { name: 'does not wait for the key', hasSealedSecrets: true, fetches: 1 },
  { name: 'is asked for nothing before there is a secret', hasSealedSecrets: false, fetches: 0 },
])('who is signed out $name', async ({ hasSealedSecrets, fetches }) => {
  const secretsUnlock = vi.fn(() => new Promise<boolean>(() => {}))
  await sessionUnlock({ secretsUnlock, hasSealedSecrets, isSessionSealed: false }, { messageBoxShow: vi.fn() })
  expect(secretsUnlock).toHaveBeenCalledTimes(fetches)
})
