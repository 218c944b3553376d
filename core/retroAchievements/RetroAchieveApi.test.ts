import { setTimeout as delay } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { RetroAchieveApi } from './RetroAchieveApi'

test('every way in which a hash can fail is an answer', async () => {
  const api = new RetroAchieveApi(async ({ path }) => {
    if (path === 'crash') throw new Error('thread lost')
    return path === 'broken.zip' ? { hash: null, error: 'not a zip file' } : { hash: 'abc' }
  })
  expect(await api.hashFile('game.wsc', 'WONDERSWANC')).toEqual({ hash: 'abc', raConsoleId: 53 })
  expect(await api.hashFile('broken.zip', 'NES')).toEqual({ hash: null, raConsoleId: 7, error: 'not a zip file' })
  expect(await api.hashFile('crash', 'NES')).toEqual({ hash: null, raConsoleId: 7, error: 'thread lost' })
  const error = 'No RA console mapping for system: COLECOVISION'
  expect(await api.hashFile('game.col', 'COLECOVISION')).toEqual({ hash: null, raConsoleId: null, error })
  expect(api.supportedSystems()).not.toContain('COLECOVISION')
})

test('a hundred files asked for at once do not start a hundred threads', async () => {
  let [running, most] = [0, 0]
  const api = new RetroAchieveApi(async ({ path }) => {
    most = Math.max(most, ++running)
    await delay(1)
    running--
    return { hash: path }
  })
  const answers = await Promise.all(Array.from({ length: 100 }, (_, at) => api.hashFile(String(at), 'NES')))
  expect(answers.map(({ hash }) => Number(hash))).toEqual(Array.from(answers.keys()))
  expect(most).toBe(2)
})
