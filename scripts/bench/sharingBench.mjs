/*
 * Times a 64 MiB file on its way from the program to a visitor's page, against as many bytes over
 * a plain WebRTC data channel. The program, the visitor's browser and the bare browser stay open
 * through all rounds. In each round the program's page keeps making small calls while the file is
 * sent, to show how long others wait. The bare channel has its turn only after those calls have
 * ended.
 */
import { randomBytes } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { barePageServe } from './gridBench.mjs'
import { median } from './median.mjs'
import { bareBrowserOpen, programOpen } from './pageOpen.mjs'

const ROUNDS = 5
const BYTES = 64 * 1024 * 1024
const PLAYER = 'dev-player'

/** In the visitor's page: the time from the first byte of the file to its last. */
async function visitMeasure([computerName, fileId]) {
  // Not awaited, because the loop follows the progress through globalThis.visit.
  void ask(computerName, fileId)
  let startedAt
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, 5))
    const { state } = globalThis.visit
    // Only the first sight of this state sets the start. The state is looked at about every 5 ms,
    // which limits how exact the time is.
    if (state === 'receiving') startedAt ??= performance.now()
    if (state === 'complete') return performance.now() - startedAt
    if (state === 'failed' || state === 'incomplete') throw new Error(JSON.stringify(globalThis.visit))
  }
}

/** In a bare page: as many bytes between two connections of its own. */
async function channelMeasure(length) {
  const [sender, receiver] = [new RTCPeerConnection(), new RTCPeerConnection()]
  // Both connections live in one page, so they hand each other their candidates directly, without
  // a signalling server. An empty candidate marks the end and is not passed on.
  sender.onicecandidate = ({ candidate }) => candidate && receiver.addIceCandidate(candidate)
  receiver.onicecandidate = ({ candidate }) => candidate && sender.addIceCandidate(candidate)
  // The channel has to exist before the offer is made, so that the offer includes it.
  const channel = sender.createDataChannel('bytes')
  const arrived = new Promise((resolve) => {
    let received = 0
    receiver.ondatachannel = ({ channel: incoming }) => {
      // As an ArrayBuffer, each message has the byteLength that is summed up below.
      incoming.binaryType = 'arraybuffer'
      incoming.onmessage = ({ data }) => {
        received += data.byteLength
        // The length must be a multiple of the piece size, or the sum would step over it and never
        // be equal. Here 67,108,864 bytes are exactly 256 pieces of 262,144.
        if (received === length) resolve()
      }
    }
  })
  await sender.setLocalDescription(await sender.createOffer())
  await receiver.setRemoteDescription(sender.localDescription)
  await receiver.setLocalDescription(await receiver.createAnswer())
  await sender.setRemoteDescription(receiver.localDescription)
  await new Promise((resolve) => channel.addEventListener('open', resolve, { once: true }))
  const piece = new ArrayBuffer(262_144)
  const startedAt = performance.now()
  for (let sent = 0; sent < length; sent += piece.byteLength) {
    // Sending pauses while more than 16 pieces' worth of bytes are queued, which keeps the
    // channel's send buffer from overflowing.
    while (channel.bufferedAmount > 4_194_304) await new Promise((resolve) => setTimeout(resolve, 20))
    channel.send(piece)
  }
  await arrived
  return performance.now() - startedAt
}

/** In the program's page: the longest that another call waits until it is told to stop. */
async function othersWait() {
  let longest = 0
  // The round before has left the flag true, and the loop would end at once without this.
  globalThis.isBenchDone = false
  while (!globalThis.isBenchDone) {
    const startedAt = performance.now()
    await globalThis.ipc.apiBase.computerNameGet()
    longest = Math.max(longest, performance.now() - startedAt)
    await new Promise((resolve) => setTimeout(resolve, 2))
  }
  return longest
}

/** A large game to a browser elsewhere, beside a bare data channel. */
export async function sharingBench() {
  const { serviceUrl, database } = await serviceStart([])
  const userDataFolder = signedInFolderCreate(PLAYER, { APP_SETTINGS: { webShareEnabled: true } })
  const { page, stop } = await programOpen({ userDataFolder, environment: { VANTOR_SERVICE_URL: serviceUrl } })
  // The visitor can reach this computer only once it is connected to the signalling service.
  await page.waitForFunction(async () => (await globalThis.ipc.apiSignalingClient.statusGet()).connected)
  const computerName = await page.evaluate(() => globalThis.ipc.apiBase.computerNameGet())
  const [{ data }] = database
    .prepare("SELECT data FROM userFile WHERE computerName = ? AND systemCode = 'NES' LIMIT 1")
    .all(computerName)
  database.close()
  const { id, path } = JSON.parse(data)
  // Overwrites a game that the program already knows, so its id stays valid for the visitor. The
  // size equals what channelMeasure sends, which makes the two times comparable.
  writeFileSync(path, randomBytes(BYTES))
  const { address, server } = await barePageServe()
  const bare = await bareBrowserOpen(address)
  const visitor = await bareBrowserOpen(new URL('/visitor/', serviceUrl).href)
  const [sent, direct, waits] = [[], [], []]
  for (let round = 0; round < ROUNDS; round++) {
    // Not awaited here: it settles only after the flag is set further down, so waiting now would
    // never end.
    const others = page.evaluate(othersWait)
    sent.push(await visitor.page.evaluate(visitMeasure, [computerName, id]))
    await page.evaluate(() => {
      globalThis.isBenchDone = true
    })
    waits.push(await others)
    direct.push(await bare.page.evaluate(channelMeasure, BYTES))
  }
  await Promise.all([visitor.stop(), bare.stop(), stop()])
  server.close()
  const [own, channel] = [median(sent), median(direct)]
  console.log(
    `64 MB to a browser elsewhere: ${own.toFixed(0)} ms, ${(own / channel).toFixed(2)} × a bare data channel (${channel.toFixed(0)} ms); another call waits up to ${median(waits).toFixed(0)} ms`,
  )
}
