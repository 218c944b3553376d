// Runs in the core, before it: answers each message with what the core has been through since the last one.
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { isMainThread } from 'node:worker_threads'

// The flag that brings this file into the core holds for its threads, too.
if (isMainThread) {
  const delays = monitorEventLoopDelay({ resolution: 1 })
  delays.enable()
  process.on('message', () => {
    process.send({ longestDelayMs: delays.max / 1e6, peakMegabytes: process.resourceUsage().maxRSS / 1024 })
    delays.reset()
  })
}
