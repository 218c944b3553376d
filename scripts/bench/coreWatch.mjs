// Loaded into the core process before the core: answers each message with the longest event-loop delay and the peak
// memory since the last message.
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { isMainThread } from 'node:worker_threads'

// `--import` loads this file into the worker threads, too.
if (isMainThread) {
  const delays = monitorEventLoopDelay({ resolution: 1 })
  delays.enable()
  process.on('message', () => {
    process.send({ longestDelayMs: delays.max / 1e6, peakMegabytes: process.resourceUsage().maxRSS / 1024 })
    delays.reset()
  })
}
