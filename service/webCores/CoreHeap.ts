import type { Heap } from './Heap'

const PAGE_LENGTH = 64 * 1024

/** For cores without a heap of their own. Like that of most cores, it grows when the game needs memory. */
export class CoreHeap implements Heap {
  private readonly memory = new WebAssembly.Memory({ initial: 1 })
  bytes = new Uint8Array(this.memory.buffer)
  private readonly lent = new Set<number>()
  private lentEnd = 16

  /** Memory that stays allocated while the core runs. All views of the heap from before are empty from then on. */
  grow(length: number): Uint8Array<ArrayBuffer> {
    const start = this.memory.grow(Math.ceil(length / PAGE_LENGTH)) * PAGE_LENGTH
    this.bytes = new Uint8Array(this.memory.buffer)
    return this.bytes.subarray(start, start + length)
  }

  /** Memory for one call of the core: all of it is reused once every allocation has been freed. */
  malloc(length: number): number {
    const address = this.lentEnd
    if (address + length > PAGE_LENGTH) return 0
    this.lentEnd += (length + 15) & ~15
    this.lent.add(address)
    return address
  }
  free(address: number) {
    this.lent.delete(address)
    if (!this.lent.size) this.lentEnd = 16
  }
}
