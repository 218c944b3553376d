import { open } from 'node:fs/promises'

const SIGNATURE = Buffer.from('PK\x03\x04', 'latin1')

/** Recognises a zip archive by its first bytes, whatever its file name. */
export async function isZipFile(path: string): Promise<boolean> {
  const file = await open(path)
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(SIGNATURE.length), 0, SIGNATURE.length, 0)
    return bytesRead === SIGNATURE.length && buffer.equals(SIGNATURE)
  } finally {
    await file.close()
  }
}
