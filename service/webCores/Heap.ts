const LENGTH = 16 * 1024 * 1024
const LENT_LENGTH = 64 * 1024

/** The memory of a core that the program sees. An address of 0 means that there is nothing. */
export interface Heap {
  readonly bytes: Uint8Array
  malloc(length: number): number
  free(address: number): void
}

/** For cores without a heap of their own. */
export class CoreHeap implements Heap {
  readonly bytes = new Uint8Array(LENGTH)
  private used = LENT_LENGTH
  private readonly lent = new Set<number>()
  private lentEnd = 16

  /** Memory that stays allocated while the core runs. */
  take(length: number): Uint8Array {
    this.used += length
    if (this.used > LENGTH) throw new Error('The core has no memory left')
    return this.bytes.subarray(this.used - length, this.used)
  }

  /** Memory for one call of the core: all of it is reused once every allocation has been freed. */
  malloc(length: number): number {
    const address = this.lentEnd
    if (address + length > LENT_LENGTH) return 0
    this.lentEnd += (length + 15) & ~15
    this.lent.add(address)
    return address
  }
  free(address: number) {
    this.lent.delete(address)
    if (!this.lent.size) this.lentEnd = 16
  }
}
