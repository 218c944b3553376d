// Reads the running game's memory, as far as the core exposes it.
import { type CoreModule, coreModuleOf } from '../runtime/CoreModule'
import type { Corvane } from '../runtime/Corvane'
import { stateLoadTell } from './stateLoadWatch'

export const CoreMemoryId = { SAVE_RAM: 0, RTC: 1, SYSTEM_RAM: 2, VIDEO_RAM: 3 } as const

/** The part of the emulator that reading its memory needs. */
export type MemoryEmulator = Pick<Corvane, 'getEmscriptenModule'>

interface PendingRead {
  address: number
  key: string
  sentAt: number
}

const STALE_MS = 400

export const hasCommandBridge = (module: CoreModule) =>
  Boolean(
    (module.EmscriptenSendCommand ?? module._EmscriptenSendCommand) &&
      (module.EmscriptenReceiveCommandReply ?? module._EmscriptenReceiveCommandReply),
  )

export function coreCommandSend(module: CoreModule, text: string) {
  if (module.EmscriptenSendCommand) return module.EmscriptenSendCommand(text)
  const bytes = new TextEncoder().encode(`${text}\0`)
  const pointer = module._malloc!(bytes.length)
  try {
    module.HEAPU8!.set(bytes, pointer)
    module._EmscriptenSendCommand!(pointer)
  } finally {
    module._free!(pointer)
  }
}

/** Takes the core's next reply to a text command; empty when there is none. */
function replyTake(module: CoreModule): string {
  const reply = (module.EmscriptenReceiveCommandReply ?? module._EmscriptenReceiveCommandReply)?.()
  if (typeof reply === 'string') return reply
  if (typeof reply !== 'number' || !module.HEAPU8 || !reply) return ''
  return new TextDecoder().decode(module.HEAPU8.slice(reply, module.HEAPU8.indexOf(0, reply)))
}

export function coreCommandCall(module: CoreModule, text: string): string | null {
  if (!hasCommandBridge(module)) return null
  coreCommandSend(module, text)
  return replyTake(module)
}

/** The address and size of a memory region in the core's heap; null when the core does not export them. */
export function coreMemoryRegion(module: CoreModule, id: number): { ptr: number; size: number } | null {
  const [ptr, size] = [module._cmd_get_memory_ptr?.(id), module._cmd_get_memory_size?.(id)]
  return ptr && size ? { ptr, size } : null
}

/** A live view of a memory region. It becomes invalid when the core enlarges its heap. */
export function coreMemoryView(
  emulator: MemoryEmulator,
  offset: number,
  length: number,
  id: number = CoreMemoryId.SYSTEM_RAM,
): Uint8Array | null {
  const module = coreModuleOf(emulator)
  const region = module && coreMemoryRegion(module, id)
  if (!module?.HEAPU8 || !region || offset + length > region.size) return null
  return module.HEAPU8.subarray(region.ptr + offset, region.ptr + offset + length)
}

const readCommand = (address: number, length: number) => `READ_CORE_MEMORY ${address.toString(16)} ${length}`

function memoryReplyParse(reply: string): { address: number; bytes: Uint8Array | null } | null {
  const [word, address = '', ...bytes] = reply.trim().split(' ')
  if (word !== 'READ_CORE_MEMORY') return null
  const isData = bytes.length > 0 && bytes[0] !== '-1'
  return {
    address: Number.parseInt(address, 16),
    bytes: isData ? Uint8Array.from(bytes, (byte) => Number.parseInt(byte, 16) || 0) : null,
  }
}

export function coreMemoryRead(
  emulator: MemoryEmulator,
  address: number,
  length: number,
  id: number = CoreMemoryId.SYSTEM_RAM,
): Uint8Array | null {
  const module = coreModuleOf(emulator)
  return (
    coreMemoryView(emulator, address, length, id) ??
    memoryReplyParse((module && coreCommandCall(module, readCommand(address, length))) ?? '')?.bytes ??
    null
  )
}

/** Reads a little-endian number. Four bytes give a signed one; null when a byte is missing. */
export function littleEndianRead(length: number, byteAt: (at: number) => number | null | undefined): number | null {
  let value = 0
  for (let at = 0; at < length; at++) {
    const byte = byteAt(at)
    if (byte === null || byte === undefined) return null
    value |= byte << (8 * at)
  }
  return value
}

const numberRead = (length: number) => (emulator: MemoryEmulator, address: number) => {
  const bytes = coreMemoryRead(emulator, address, length)
  return littleEndianRead(length, (at) => bytes?.[at])
}
export const coreMemoryReadU8 = numberRead(1)
export const coreMemoryReadU16 = numberRead(2)
export const coreMemoryReadU32 = numberRead(4)

interface Reads {
  pending: PendingRead[]
  cache: Map<string, Uint8Array>
}

const reads = new WeakMap<CoreModule, Reads>()

function readsOf(module: CoreModule): Reads {
  const state: Reads = reads.get(module) ?? { pending: [], cache: new Map() }
  reads.set(module, state)
  return state
}

/** Never waits: returns the bytes of the last reply and sends the next read command. */
export function coreMemoryReadAsync(emulator: MemoryEmulator, address: number, length: number): Uint8Array | null {
  const module = coreModuleOf(emulator)
  if (!module || !hasCommandBridge(module)) return null
  const state = readsOf(module)
  while (state.pending.length) {
    const text = replyTake(module)
    if (!text) break
    const reply = memoryReplyParse(text)
    const at = state.pending.findIndex((read) => read.address === reply?.address)
    if (at < 0) continue
    const [{ key }] = state.pending.splice(at, 1) as [PendingRead]
    if (reply?.bytes) state.cache.set(key, reply.bytes)
  }
  const key = `${address}:${length}`
  const now = performance.now()
  const isUnderWay = state.pending.some((read) => read.key === key && now - read.sentAt <= STALE_MS)
  if (!isUnderWay) {
    state.pending = state.pending.filter((read) => read.key !== key)
    coreCommandSend(module, readCommand(address, length))
    state.pending.push({ address, key, sentAt: now })
  }
  return state.cache.get(key) ?? null
}

/** Call it after a state was loaded: pending replies still hold the memory from before. */
export function coreMemoryReadsReset(emulator: MemoryEmulator) {
  stateLoadTell(emulator)
  const module = coreModuleOf(emulator)
  if (!module) return
  const state = readsOf(module)
  state.pending = []
  if (!hasCommandBridge(module)) return
  while (replyTake(module)) {} // Drops all pending replies.
  for (const key of state.cache.keys()) {
    const [address = 0, length = 0] = key.split(':').map(Number)
    coreCommandSend(module, readCommand(address, length))
    state.pending.push({ address, key, sentAt: performance.now() })
  }
}
