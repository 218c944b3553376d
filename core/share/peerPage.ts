// The page that speaks WebRTC for the core: it sends one game file to a browser elsewhere. It runs in a browser that is
// never shown, asks the core with `fetch`, and hears it through `coreMessage`.
//
// A busy Chromium can lose what reaches a data channel in the moment when it opens. Without the first message, which names
// the file's size, the browser elsewhere would take the whole file for an incomplete one. So the page waits OPEN_REST_MS.
import type { Id, TurnCredentials } from '../../common/records'

export const CHUNK_BYTES = 262_144

export interface PeerStart {
  sessionId: Id
  offerSdp: string
  turnCredentials: TurnCredentials
  fileSize: number
  chunkBytes: number
}

const SCRIPT = `
const BUFFERED_MOST = 4194304, LOOK_MS = 20, OPEN_REST_MS = 250, CHANNEL_LIMIT_MS = 60000, CLOSE_LIMIT_MS = 30000
const wait = (ms) => new Promise((resolve) => setTimeout(resolve, ms))
let connection, sessionId, hasEnded = false
const tell = (name, value) => fetch(name + '?session=' + encodeURIComponent(sessionId), { method: 'POST', body: JSON.stringify(value ?? null) })
const end = (name, value) => { if (!hasEnded) { hasEnded = true; tell(name, value) } }
const failed = (error) => end('webrtc-rom-session-error', { message: error?.message ?? String(error) })

async function fileSend(channel, { fileSize, chunkBytes }) {
  await wait(OPEN_REST_MS)
  channel.send(JSON.stringify({ type: 'metadata', size: fileSize }))
  for (let offset = 0; offset < fileSize;) {
    const length = Math.min(chunkBytes, fileSize - offset)
    const answer = await fetch('webrtc-rom-chunk-read?' + new URLSearchParams({ session: sessionId, offset, length }))
    if (!answer.ok) throw new Error(await answer.text())
    const bytes = await answer.arrayBuffer()
    if (!bytes.byteLength) throw new Error('The file has become shorter while it was sent')
    while (channel.bufferedAmount > BUFFERED_MOST) await wait(LOOK_MS)
    channel.send(bytes)
    offset += bytes.byteLength
  }
  channel.send(JSON.stringify({ type: 'eof' }))
}

async function channelServe(channel, start) {
  channel.binaryType = 'arraybuffer'
  if (channel.readyState !== 'open') await new Promise((resolve) => channel.addEventListener('open', resolve, { once: true }))
  const closed = new Promise((resolve) => channel.addEventListener('close', resolve, { once: true }))
  try {
    await Promise.race([fileSend(channel, start), closed.then(() => { throw new Error('The browser has left') })])
  } catch (error) {
    if (channel.readyState === 'open') channel.send(JSON.stringify({ type: 'error', message: error.message }))
    return failed(error)
  }
  while (channel.readyState === 'open' && channel.bufferedAmount) await wait(LOOK_MS)
  // What was sent last is still on its way when the buffer is empty.
  await Promise.race([closed, wait(CLOSE_LIMIT_MS)])
  end('webrtc-rom-session-complete')
}

const messages = {
  async 'webrtc-rom-init'(start) {
    sessionId = start.sessionId
    const { urls, username, credential } = start.turnCredentials
    connection = new RTCPeerConnection({ iceServers: [{ urls, username, credential }] })
    connection.onicecandidate = ({ candidate }) => candidate && tell('webrtc-rom-local-ice', { candidate })
    connection.onconnectionstatechange = () => connection.connectionState === 'failed' && failed('The connection to the browser was lost')
    let hasChannel = false
    setTimeout(() => hasChannel || failed('The browser has opened no channel'), CHANNEL_LIMIT_MS)
    connection.ondatachannel = ({ channel }) => { hasChannel = true; channelServe(channel, start) }
    await connection.setRemoteDescription({ type: 'offer', sdp: start.offerSdp })
    tell('webrtc-rom-ready-for-ice')
    const answer = await connection.createAnswer()
    await connection.setLocalDescription(answer)
    tell('webrtc-rom-answer', { sdp: answer.sdp })
  },
  'webrtc-rom-remote-ice': ({ candidate }) => connection.addIceCandidate(candidate),
}
const coreMessage = (name, value) => { Promise.resolve(value).then(messages[name]).catch(failed) }
`

export const PEER_PAGE = `<!doctype html><meta charset="utf-8"><title>Vantor</title><script>${SCRIPT}</script>`
