/** The memory of a core that the program sees. An address of 0 means that there is nothing. */
export interface Heap {
  readonly bytes: Uint8Array
  malloc(length: number): number
  free(address: number): void
}
