import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { siteStandInRule } from './siteStandInRule'

const standIn = createServer((request, response) => {
  response.writeHead(302, { Location: '/login', 'Set-Cookie': 'a=b', 'X-Other': '1' }).end(request.url)
})
beforeAll(() => new Promise<void>((resolve) => standIn.listen(0, '127.0.0.1', resolve)))
afterAll(() => standIn.close())

test('while developing, the local service answers under the addresses of the site', async () => {
  const rule = siteStandInRule('ra.example', `http://127.0.0.1:${(standIn.address() as AddressInfo).port}/`)
  const request = { url: 'https://ra.example/event/1?a=b', method: 'GET', headers: {}, body: Buffer.alloc(0) }
  const answer = await rule!.answer(request)
  expect(answer).toMatchObject({ status: 302, headers: { location: '/login', 'set-cookie': 'a=b' } })
  expect(answer?.headers).not.toHaveProperty('x-other')
  expect(String(answer?.body)).toBe('/event/1?a=b')
  expect(siteStandInRule('ra.example', 'https://ra.example')).toBeNull()
})
