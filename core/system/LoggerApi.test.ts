import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { LoggerApi } from './LoggerApi'

let folder = ''
beforeEach(() => {
  folder = folderTemporary()
})

const entriesOf = (kind: string) =>
  readFileSync(join(folder, 'logs', `${kind}.log`), 'utf8')
    .split('\n')
    .filter(Boolean)
    .map((line) => JSON.parse(line))

test('entries are numbered, timed to the microsecond and kept by level', () => {
  const logger = new LoggerApi(folder)
  logger.info('one')
  logger.warn('two')
  logger.error('three')
  for (const level of ['Error', 'ERROR', 'combined']) logger.logAdd(level, level)
  const combined = entriesOf('combined')
  expect(combined.map(({ level, message, seq }) => [seq, level, message])).toEqual([
    [0, 'info', 'one'],
    [1, 'warn', 'two'],
    [2, 'error', 'three'],
    [3, 'error', 'Error'],
    [4, 'error', 'ERROR'],
    [5, 'info', 'combined'],
  ])
  expect(entriesOf('error')).toEqual(combined.slice(2, 5))
  const times = combined.map(({ timestamp }) => timestamp)
  for (const time of times) expect(time).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{6}Z$/)
  expect(times).toEqual(times.toSorted())
})

test('the last 200 lines are shown, and a purge starts both files anew', async () => {
  const logger = new LoggerApi(folder)
  const lines = Array.from({ length: 250 }, (_, index) => `line ${index + 1}`)
  writeFileSync(join(folder, 'logs', 'combined.log'), lines.join('\r\n'))
  expect(await logger.logsGet('combined')).toBe(lines.slice(50).join('\n'))
  expect(await logger.logsGet('error')).toBe('')
  await expect(logger.logsGet('../config')).rejects.toThrow('There is no log')
  renameSync(join(folder, 'logs', 'error.log'), join(folder, 'logs', 'error.old'))
  await expect(logger.logsGet('error')).rejects.toThrow('ENOENT')
  logger.error('before')
  logger.logsPurge()
  expect(entriesOf('combined')).toMatchObject([{ message: 'Log files purged', seq: 1 }])
  logger.error('after')
  expect(entriesOf('error')).toMatchObject([{ message: 'after' }])
})
