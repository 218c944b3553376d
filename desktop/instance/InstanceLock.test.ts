/*
 * Runs the lock against real sockets and lock files in temporary folders. One test starts from the
 * socket a killed process left behind, the other passes the folder from lock to lock within this
 * process.
 */
import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { InstanceLock } from './InstanceLock'

// Windows has a named pipe in its place, which goes with the program.
test.skipIf(process.platform === 'win32')('the socket of a program that was killed stops no later one', async () => {
  const folder = folderTemporary()
  const socket = join(folder, 'instance.sock')
  // The child kills itself as soon as it listens, so no cleanup runs and its socket file stays.
  const killed = `require('node:net').createServer().listen(process.argv[1], () => process.kill(process.pid, 'SIGKILL'))`
  expect(() => execFileSync(process.execPath, ['-e', killed, socket])).toThrow()
  expect(existsSync(socket)).toBe(true)
  const onSecondStart = vi.fn(() => true)
  const lock = new InstanceLock(folder, onSecondStart)
  expect(await lock.take()).toBe(true)
  expect(await new InstanceLock(folder, onSecondStart).take()).toBe(false)
  expect(onSecondStart).toHaveBeenCalledOnce()
  lock.release()
})

test('the first program keeps the folder and hears of every other start, until it ends', async () => {
  const folder = folderTemporary()
  const onSecondStart = vi.fn(() => true)
  const locks = Array.from({ length: 5 }, () => new InstanceLock(folder, onSecondStart))
  const answers = await Promise.all(locks.map((lock) => lock.take()))
  expect(answers.filter(Boolean)).toHaveLength(1)
  await vi.waitFor(() => expect(onSecondStart).toHaveBeenCalledTimes(4))

  const first = locks[answers.indexOf(true)]
  // The holder now answers that it showed no window and lets go 100 ms later, so `heir` keeps
  // retrying until the lock is free.
  onSecondStart.mockImplementation(() => {
    setTimeout(() => first.release(), 100)
    return false
  })
  const heir = new InstanceLock(folder, onSecondStart)
  expect(await heir.take()).toBe(true)
  onSecondStart.mockClear()
  // `heir` still has the lock but no longer listens, so `next` waits out the 200 ms without
  // `onSecondStart` being called.
  heir.listeningStop()
  const next = new InstanceLock(folder, onSecondStart)
  setTimeout(() => heir.release(), 200)
  expect(await next.take()).toBe(true)
  expect(onSecondStart).not.toHaveBeenCalled()
  next.release()
})
