// `String.fromCharCode` takes its values as arguments, and too many of them overflow the stack.
const BLOCK = 0x8000

export function bytesToBase64(bytes: Uint8Array): string {
  const blocks: string[] = []
  for (let start = 0; start < bytes.length; start += BLOCK)
    blocks.push(String.fromCharCode(...bytes.subarray(start, start + BLOCK)))
  return btoa(blocks.join(''))
}

export const blobToBase64 = async (blob: Blob): Promise<string> =>
  bytesToBase64(new Uint8Array(await blob.arrayBuffer()))
