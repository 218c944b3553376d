// Loaded into the core process before the core: answers each message with the longest event-loop delay and the peak
// memory since the last message.
import { openSync, readSync } from 'node:fs'
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { isMainThread } from 'node:worker_threads'

// `--import` loads this file into the worker threads, too.
if (isMainThread) {
  const delays = monitorEventLoopDelay({ resolution: 1 })
  delays.enable()
  const turns = turnsWatch()
  process.on('message', () => {
    const peakMegabytes = process.resourceUsage().maxRSS / 1024
    process.send({ longestDelayMs: delays.max / 1e6, longestTurnMs: turns.longestMs, peakMegabytes })
    delays.reset()
    turns.longestMs = 0
  })
}

/**
 * The longest time that one turn of the event loop has computed. On a busy computer the delay is longer, as other
 * programs have the processor in between. Only Linux tells the time of a single thread.
 */
function turnsWatch() {
  const turns = { longestMs: 0 }
  if (process.platform !== 'linux') return turns
  const file = openSync(`/proc/self/task/${process.pid}/schedstat`)
  const text = Buffer.alloc(100)
  const computedMsGet = () =>
    Number.parseInt(text.toString('latin1', 0, readSync(file, text, 0, text.length, 0)), 10) / 1e6
  let computedMs = computedMsGet()
  setInterval(() => {
    const nowMs = computedMsGet()
    turns.longestMs = Math.max(turns.longestMs, nowMs - computedMs)
    computedMs = nowMs
  }, 1).unref()
  return turns
}
