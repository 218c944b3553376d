import type { BytesCodec } from '../../common/bridge/plainData'

export const bytesCodec: BytesCodec = {
  encode: (bytes) => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64'),
  // Copied, because a small Buffer shares its `buffer` with others.
  decode: (text) => new Uint8Array(Buffer.from(text, 'base64')),
}
