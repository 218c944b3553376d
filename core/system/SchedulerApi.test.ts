import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SchedulerApi } from './SchedulerApi'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a long run skips the turns it covers, and a failed one does not stop the job', async () => {
  const scheduler = new SchedulerApi()
  const startedAt: number[] = []
  const start = Date.now()
  const task = scheduler.asyncTaskCreate('queueProcess', async () => {
    startedAt.push((Date.now() - start) / 1000)
    await new Promise((resolve) => setTimeout(resolve, 150_000))
    throw new Error('no luck')
  })
  const options = { id: 'queueProcess', preventOverrun: true }
  const job = scheduler.jobAdd({ seconds: 60, runImmediately: true }, task, options)
  expect(scheduler.jobStatus('queueProcess')).toBe('stopped')
  scheduler.jobStart(job)
  expect([scheduler.jobStatus('queueProcess'), scheduler.taskStatus('queueProcess')]).toEqual(['running', 'running'])
  await vi.advanceTimersByTimeAsync(170_000)
  expect([scheduler.anyTasksRunning(), scheduler.taskStatus('queueProcess')]).toEqual([false, 'not running'])
  await vi.advanceTimersByTimeAsync(200_000)
  expect(startedAt).toEqual([0, 180, 360])
  expect(() => scheduler.jobStatus('other')).toThrow('Job with ID other not found')
  expect(() => scheduler.taskStatus('other')).toThrow('Task with ID other not found')
})
