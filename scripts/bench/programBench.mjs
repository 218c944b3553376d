/*
 * Compares the time to the program's first painted page with that of a bare browser, and the
 * program's channel calls with requests to a small local HTTP server. The browser and the program
 * take turns, each started anew in every round. The calls are measured once, inside the last
 * round's program, before it is stopped.
 */
import { createServer } from 'node:http'
import { median } from './median.mjs'
import { bareBrowserOpen, programOpen } from './pageOpen.mjs'

const ROUNDS = 7
const CALLS = 3000

/** In the page: how long one call after another takes, and how many a second come back when many are under way. */
async function callsMeasure({ calls, url }) {
  const perCall = async (count, call) => {
    const startedAt = performance.now()
    for (let done = 0; done < count; done++) await call()
    return (performance.now() - startedAt) / count
  }
  const call = () => globalThis.ipc.apiApp.appVersionGet()
  const request = () => fetch(url).then((answer) => answer.text())
  // These two warm up both paths. Their times are dropped, so that the costs of the first calls do
  // not count.
  await perCall(200, call)
  await perCall(50, request)
  const channel = await perCall(calls, call)
  // A tenth as many, 300 for 3000 calls, is enough, since perCall answers an average.
  const http = await perCall(calls / 10, request)
  const startedAt = performance.now()
  // All calls start without waiting for one another. If 3000 are back after 600 ms, that makes
  // 5000 a second.
  await Promise.all(Array.from({ length: calls }, call))
  return { channel, http, perSecond: (calls * 1000) / (performance.now() - startedAt) }
}

/** Start-up beside a bare browser, and the speed of the request channel. */
export async function programBench() {
  // The header lets the program's page, which has another origin, read the answer.
  const server = createServer((_, answer) => answer.setHeader('access-control-allow-origin', '*').end('0.1.0'))
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
  const url = `http://127.0.0.1:${server.address().port}/`
  const times = { bare: [], program: [] }
  let calls
  for (let round = 0; round < ROUNDS; round++) {
    const bare = await bareBrowserOpen()
    times.bare.push(bare.milliseconds)
    await bare.stop()
    const program = await programOpen()
    times.program.push(program.milliseconds)
    // The function is sent to the page as source text and cannot see this module's constants, so
    // both values are passed in.
    if (round === ROUNDS - 1) calls = await program.page.evaluate(callsMeasure, { calls: CALLS, url })
    await program.stop()
  }
  const [bare, program] = [median(times.bare), median(times.program)]
  console.log(
    `First page: ${program.toFixed(0)} ms, ${(program / bare).toFixed(2)} × a bare browser (${bare.toFixed(0)} ms)`,
  )
  console.log(
    `Small channel call: ${calls.channel.toFixed(2)} ms, ${(calls.channel / calls.http).toFixed(2)} × a request to a local server (${calls.http.toFixed(2)} ms)`,
  )
  console.log(`Channel calls a second: ${calls.perSecond.toFixed(0)}`)
  server.close()
}
