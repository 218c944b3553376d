import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { retroAchievementsRule } from './retroAchievementsRule'

const site = createServer(async (request, response) => {
  response.end(JSON.stringify({ agent: request.headers['user-agent'], sent: await text(request) }))
})
beforeAll(() => new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve)))
afterAll(() => site.close())

const ask = (host: string, path: string) => {
  const url = `http://${host}:${(site.address() as AddressInfo).port}${path}`
  const headers = { 'User-Agent': 'Browser', 'Content-Type': 'application/x-www-form-urlencoded' }
  return retroAchievementsRule('localhost').answer({ url, method: 'POST', headers, body: Buffer.from('r=login') })
}

test('the site gets its requests from an emulator, and the page may read the answer', async () => {
  const answer = await ask('localhost', '/dorequest.php?a=b')
  expect(answer?.headers['access-control-allow-origin']).toBe('*')
  const agent = `RetroArch/1.22.2 (${process.platform})`
  expect(JSON.parse(String(answer?.body))).toEqual({ agent, sent: 'r=login' })
})

test.each([
  ['localhost', '/game/1'],
  ['localhost', '/x/dorequest.php'],
  ['127.0.0.1', '/dorequest.php'],
  ['notlocalhost', '/dorequest.php'],
])('the browser itself asks %s for %s', async (host, path) => {
  expect(await ask(host, path)).toBeNull()
})
