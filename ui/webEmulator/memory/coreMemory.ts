// Reads the memory of the running game, where the core lets itself be looked into.
import type { CoreModule } from '../runtime/CoreModule'
import type { Corvane } from '../runtime/Corvane'

export const CoreMemoryId = { SAVE_RAM: 0, RTC: 1, SYSTEM_RAM: 2, VIDEO_RAM: 3 } as const

type Emulator = Pick<Corvane, 'getEmscriptenModule'>

interface PendingRead {
  address: number
  key: string
  sentAt: number
}

const STALE_MS = 400

function moduleOf(emulator: Emulator): CoreModule | null {
  try {
    return emulator.getEmscriptenModule()
  } catch {
    return null // The game has not started yet, or has ended.
  }
}

const hasBridge = (module: CoreModule) =>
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

/** An empty text when no reply waits. */
function replyTake(module: CoreModule): string {
  const reply = (module.EmscriptenReceiveCommandReply ?? module._EmscriptenReceiveCommandReply)?.()
  if (typeof reply === 'string') return reply
  if (typeof reply !== 'number' || !module.HEAPU8 || !reply) return ''
  return new TextDecoder().decode(module.HEAPU8.slice(reply, module.HEAPU8.indexOf(0, reply)))
}

export function coreCommandCall(module: CoreModule, text: string): string | null {
  if (!hasBridge(module)) return null
  coreCommandSend(module, text)
  return replyTake(module)
}

/** The memory itself: it changes with the game, until the core enlarges its heap. */
export function coreMemoryView(
  emulator: Emulator,
  offset: number,
  length: number,
  id: number = CoreMemoryId.SYSTEM_RAM,
): Uint8Array | null {
  const module = moduleOf(emulator)
  const [pointer, size] = [module?._cmd_get_memory_ptr?.(id), module?._cmd_get_memory_size?.(id)]
  if (!module?.HEAPU8 || !pointer || !size || offset + length > size) return null
  return module.HEAPU8.subarray(pointer + offset, pointer + offset + length)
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
  emulator: Emulator,
  address: number,
  length: number,
  id: number = CoreMemoryId.SYSTEM_RAM,
): Uint8Array | null {
  const module = moduleOf(emulator)
  return (
    coreMemoryView(emulator, address, length, id) ??
    memoryReplyParse((module && coreCommandCall(module, readCommand(address, length))) ?? '')?.bytes ??
    null
  )
}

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

/** Never waits: it answers what the last reply brought, and asks anew. */
export function coreMemoryReadAsync(emulator: Emulator, address: number, length: number): Uint8Array | null {
  const module = moduleOf(emulator)
  if (!module || !hasBridge(module)) return null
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

/** After a state was loaded: replies under way still tell of the memory before it. */
export function coreMemoryReadsReset(emulator: Emulator) {
  const module = moduleOf(emulator)
  if (!module) return
  const state = readsOf(module)
  state.pending = []
  if (!hasBridge(module)) return
  while (replyTake(module)) {} // Each reply is dropped.
  for (const key of state.cache.keys()) {
    const [address = 0, length = 0] = key.split(':').map(Number)
    coreCommandSend(module, readCommand(address, length))
    state.pending.push({ address, key, sentAt: performance.now() })
  }
}
