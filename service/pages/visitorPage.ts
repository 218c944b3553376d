/*
 * Serves a page whose script fetches a file from a computer over a WebRTC data channel, with the
 * service only passing the signaling between them. The script posts an offer and its candidates as
 * events, and polls for the other side's messages every 100 ms until the visit ends. It sets its
 * local description only after the offer was delivered, because that starts the gathering of
 * candidates, which could otherwise overtake it. Candidates that arrive before the answer wait in
 * `early`, since they cannot be added without a remote description.
 */
import type { InboxEvent } from '../../common/records'
import { inboxSend } from '../endpoints/signaling/inboxes'
import { visitMessagesTake } from '../endpoints/signaling/visits'
import type { SiteAnswer } from '../http/ServiceServer'
import { escaped, page } from './html'

/** Asks the computer for the file, and tells in `window.visit` how that went: `state`, `size` and `hash`. */
const SCRIPT = `
const form = document.querySelector('form'), out = document.querySelector('output')
const sha1 = async (blob) => [...new Uint8Array(await crypto.subtle.digest('SHA-1', await blob.arrayBuffer()))].map((byte) => byte.toString(16).padStart(2, '0')).join('')
const show = (visit) => { window.visit = visit; out.textContent = Object.entries(visit).map(([name, value]) => name + ': ' + value).join('\\n') }
async function ask(computerName, fileId) {
  const sessionId = crypto.randomUUID(), chunks = [], startedAt = performance.now()
  let size = 0, hasEnded = false
  show({ state: 'asking' })
  const connection = new RTCPeerConnection()
  const tell = (event) => fetch('/visitor/event', { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify({ computerName, event: { sessionId, ...event } }) })
  const end = async (visit) => { if (hasEnded) return; hasEnded = true; channel.close(); connection.close(); show({ ...visit, ms: Math.round(performance.now() - startedAt) }) }
  const channel = connection.createDataChannel('rom')
  channel.binaryType = 'arraybuffer'
  channel.onmessage = async ({ data }) => {
    if (typeof data !== 'string') return chunks.push(data)
    const message = JSON.parse(data)
    if (message.type === 'metadata') { size = message.size; show({ state: 'receiving', size }) }
    if (message.type === 'error') end({ state: 'failed', message: message.message })
    if (message.type === 'eof') {
      const file = new Blob(chunks)
      end({ state: file.size === size ? 'complete' : 'incomplete', size: file.size, hash: await sha1(file) })
    }
  }
  const offer = await connection.createOffer()
  connection.onicecandidate = ({ candidate }) => candidate && tell({ type: 'session:ice', candidate })
  const { reached } = await (await tell({ type: 'session:offer', fileId, sdp: offer.sdp })).json()
  if (!reached) return end({ state: 'failed', message: 'This computer does not share' })
  await connection.setLocalDescription(offer)
  const early = []
  while (!hasEnded) {
    const { messages } = await (await fetch('/visitor/messages?session=' + sessionId)).json()
    for (const { sdp, candidate, closed } of messages) {
      if (closed) end({ state: 'failed', message: closed })
      if (sdp) { await connection.setRemoteDescription({ type: 'answer', sdp }); for (const each of early.splice(0)) await connection.addIceCandidate(each) }
      if (candidate) { if (connection.remoteDescription) await connection.addIceCandidate(candidate); else early.push(candidate) }
    }
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
}
form.onsubmit = (event) => { event.preventDefault(); ask(form.computer.value, form.file.value) }
`

/**
 * Applies before the computers are collected, so it bounds both lists on the page.
 */
const FILES_MOST = 200

const json = (answer: object) => ({ mime: 'application/json', bytes: Buffer.from(JSON.stringify(answer)) })

/** Plays a browser on another computer that fetches a game from this one. */
export const visitorPage: SiteAnswer = ({ method, url, body, store }) => {
  // Tested before the method, so this path gives out messages whatever the method is.
  if (url.pathname === '/visitor/messages')
    return json({ messages: visitMessagesTake(store, url.searchParams.get('session') ?? '') })
  // Any other POST passes one event to the named computer. The script reads `reached` from the
  // answer to its offer, and on false it stops before it sets its local description or starts
  // polling.
  if (method === 'POST')
    return json({ reached: inboxSend(store, body.textRequired('computerName'), body.record('event') as InboxEvent) })
  const files = store.find('userFile').slice(0, FILES_MOST)
  // Several files can share a computer, and the set leaves one option for each: files on A, B and
  // A give A and B.
  const computers = [...new Set(files.map(({ computerName }) => computerName))]
  const option = (value: string, text: string) => `<option value="${escaped(value)}">${escaped(text)}</option>`
  // The script stands last because it looks up the form and the output as soon as it runs. It goes
  // in unescaped, so it must not contain a closing script tag. A file without a title is listed by
  // its id.
  return page(
    'Fetch a game',
    `<h1>Fetch a game from your computer</h1><p>Vantor runs there, with web play sharing switched on.</p>
<form><p><select name="computer" aria-label="Computer">${computers.map((name) => option(name, name)).join('')}</select></p>
<p><select name="file" aria-label="Game">${files.map(({ id, title }) => option(id, title ?? id)).join('')}</select></p>
<button>Fetch</button></form><p><output style="white-space:pre-wrap"></output></p><script>${SCRIPT}</script>`,
  )
}
