import type { MemoryPart } from '../Machine'

const BYTE = 8
const bitCount = (value: number) => value.toString(2).replaceAll('0', '').length
const swapped = (value: number, length: number) => {
  let result = 0
  for (let at = 0; at < length; at++) result = result * 256 + ((value >>> (at * BYTE)) & 0xff)
  return result
}

interface Size {
  /** In bytes. */
  length: number
  /** The bits that an inverted value consists of. */
  mask: number
  /** From the bytes as one number, the first byte lowest. */
  read(bytes: number): number
}
const same = (bytes: number) => bytes
const bit = (at: number): Size => ({ length: 1, mask: 1, read: (bytes) => (bytes >> at) & 1 })

/** The sizes of `@cruncheevos/core`, except floating-point numbers. */
export const SIZES: Record<string, Size | undefined> = {
  ...Object.fromEntries(Array.from({ length: BYTE }, (_, at) => [`Bit${at}`, bit(at)])),
  Lower4: { length: 1, mask: 0xf, read: (bytes) => bytes & 0xf },
  Upper4: { length: 1, mask: 0xf, read: (bytes) => bytes >> 4 },
  BitCount: { length: 1, mask: 0xf, read: bitCount },
  '8bit': { length: 1, mask: 0xff, read: same },
  '16bit': { length: 2, mask: 0xffff, read: same },
  '24bit': { length: 3, mask: 0xff_ffff, read: same },
  '32bit': { length: 4, mask: 0xffff_ffff, read: same },
  '16bitBE': { length: 2, mask: 0xffff, read: (bytes) => swapped(bytes, 2) },
  '24bitBE': { length: 3, mask: 0xff_ffff, read: (bytes) => swapped(bytes, 3) },
  '32bitBE': { length: 4, mask: 0xffff_ffff, read: (bytes) => swapped(bytes, 4) },
}

type Past = [now: number, before: number, prior: number]

/** The value at an address of the game's memory, with its previous values (Delta and Prior). */
export class MemoryValue {
  private isRead = false
  now = 0
  /** The value in the previous frame (Delta). */
  before = 0
  /** The last value that was different (Prior). */
  prior = 0

  constructor(
    private readonly memory: GameMemory,
    private readonly address: number,
    private readonly size: Size,
  ) {}

  update(address = this.address) {
    this.before = this.now
    this.now = this.memory.read(address, this.size)
    // Without a previous frame, the first read would count as a change of the value.
    if (!this.isRead) this.before = this.now
    this.isRead = true
    if (this.now !== this.before) this.prior = this.before
  }

  /** The next value is not compared with this one, for instance after a state was loaded. */
  forget() {
    this.isRead = false
  }
  get past(): Past {
    return [this.now, this.before, this.prior]
  }
  set past([now, before, prior]: Past) {
    Object.assign(this, { now, before, prior, isRead: true })
  }
}

/** The game's memory at the addresses that RetroAchievements uses, with the values that conditions read. */
export class GameMemory {
  private readonly shared = new Map<string, MemoryValue>()
  private readonly pointedTo: MemoryValue[] = []

  constructor(private readonly partsGet: () => MemoryPart[]) {}

  has(address: number): boolean {
    return this.partsGet().some(({ start, bytes }) => address >= start && address < start + bytes.length)
  }

  read(address: number, { length, read }: Size): number {
    let value = 0
    for (let at = length - 1; at >= 0; at--) value = value * 256 + this.byteGet(address + at)
    return read(value)
  }

  /** Conditions that read the same address and size share one value. */
  valueGet(address: number, sizeName: string): MemoryValue {
    const key = `${sizeName} ${address}`
    const known = this.shared.get(key)
    if (known) return known
    const value = new MemoryValue(this, address, SIZES[sizeName]!)
    value.update()
    this.shared.set(key, value)
    return value
  }
  /** A value behind a pointer. The condition updates it with its current address. */
  pointedValueCreate(size: Size): MemoryValue {
    const value = new MemoryValue(this, 0, size)
    this.pointedTo.push(value)
    return value
  }

  /** Reads all shared values. Call it once for each frame, before any condition is tested. */
  update() {
    for (const value of this.shared.values()) value.update()
  }

  get past(): Record<string, Past> {
    return Object.fromEntries([...this.shared].map(([key, value]) => [key, value.past]))
  }
  set past(past: Record<string, Past>) {
    for (const [key, value] of this.shared) {
      const known = past[key]
      if (known) value.past = known
      else value.forget()
    }
    for (const value of this.pointedTo) value.forget()
  }

  private byteGet(address: number): number {
    for (const { start, bytes } of this.partsGet())
      if (address >= start && address < start + bytes.length) return bytes[address - start]!
    return 0
  }
}
