import { runInNewContext } from 'node:vm'
import { expect, test, vi } from 'vitest'
import { CHUNK_BYTES, PEER_PAGE } from './peerPage'

test('a slow line gets the end of a game before the session ends', async () => {
  vi.useFakeTimers()
  try {
    const told: string[] = []
    const channel = Object.assign(new EventTarget(), {
      readyState: 'open',
      bufferedAmount: 0,
      send: (sent: string | ArrayBuffer) => {
        channel.bufferedAmount += typeof sent === 'string' ? sent.length : sent.byteLength
      },
    })
    // The line takes 50 kB in a second.
    const line = setInterval(() => {
      channel.bufferedAmount = Math.max(0, channel.bufferedAmount - 50_000)
    }, 1000)
    class Connection {
      ondatachannel = (_: object) => {}
      setRemoteDescription = async () => this.ondatachannel({ channel })
      createAnswer = async () => ({})
      setLocalDescription = async () => {}
    }
    const page = {
      ...{ setTimeout, URLSearchParams, RTCPeerConnection: Connection },
      fetch: async (address: string) => {
        told.push(address.split('?')[0]!)
        return { ok: true, arrayBuffer: async () => new ArrayBuffer(CHUNK_BYTES) }
      },
      coreMessage: (_name: string, _value: object) => {},
    }
    runInNewContext(`${/<script>(.*)<\/script>/s.exec(PEER_PAGE)![1]}; this.coreMessage = coreMessage`, page)
    page.coreMessage('webrtc-rom-init', {
      sessionId: 's',
      offerSdp: '',
      turnCredentials: {},
      fileSize: 10 * CHUNK_BYTES,
      chunkBytes: CHUNK_BYTES,
    })
    await vi.advanceTimersByTimeAsync(45_000)
    expect(told.filter((name) => name === 'webrtc-rom-chunk-read')).toHaveLength(10)
    expect(told).not.toContain('webrtc-rom-session-complete')
    await vi.advanceTimersByTimeAsync(45_000)
    expect(told).toContain('webrtc-rom-session-complete')
    clearInterval(line)
  } finally {
    vi.useRealTimers()
  }
})
