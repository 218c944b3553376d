/*
 * Checks the event stream of an inbox from the outside, with real connections to one running
 * service. The local inboxOpen acts as the computer: it connects, collects the streamed text and
 * hands out one parsed event at a time. Events are sent in through the test route, whose answer
 * says how many inboxes they reached.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'

let service: ServiceForTests
beforeAll(async () => {
  service = await serviceForTests()
})
afterAll(() => service.stop())

async function inboxOpen(computerName: string, token = 'dev-player') {
  const response = await fetch(`${service.url}/signaling/inbox?computerName=${computerName}`, {
    headers: { Authorization: `Bearer ${token}`, Accept: 'text/event-stream' },
  })
  const reader = response.body!.pipeThrough(new TextDecoderStream()).getReader()
  let text = ''
  /** The next event; undefined when the stream has ended. */
  const next = async () => {
    // A read may bring half an event or several, so text is gathered until a blank line closes
    // one; what follows it is kept for the next call.
    while (!text.includes('\n\n')) {
      const { done, value } = await reader.read()
      if (done) return undefined
      text += value
    }
    const end = text.indexOf('\n\n')
    const event = JSON.parse(text.slice(0, end).replace('data: ', ''))
    text = text.slice(end + 2)
    return event
  }
  return { status: response.status, next, close: () => reader.cancel() }
}

test('an inbox starts with a heartbeat, gets its computer’s events, and gives way to a newer one', async () => {
  expect((await inboxOpen('Desk', 'unknown')).status).toBe(401)
  const [first, other] = [await inboxOpen('Desk'), await inboxOpen('Laptop')]
  for (const inbox of [first, other]) expect(await inbox.next()).toMatchObject({ type: 'heartbeat' })
  // The line breaks in sdp would end the event early if they were not escaped as JSON, and ü takes
  // more than one byte.
  const offer = { type: 'session:offer', sessionId: 's1', fileId: 'f1', sdp: 'v=0\r\n\r\nü' }
  const send = async () =>
    (await service.call('POST', '/_test/inbox', { body: { computerName: 'Desk', event: offer } })).body.reached
  expect(await send()).toBe(1)
  expect(await first.next()).toEqual(offer)

  const second = await inboxOpen('Desk')
  expect(await first.next()).toBeUndefined()
  expect(await second.next()).toMatchObject({ type: 'heartbeat' })
  // Still 1, not 2: the replaced connection no longer counts.
  expect(await send()).toBe(1)
  expect(await second.next()).toEqual(offer)
  await Promise.all([second.close(), other.close()])
})
