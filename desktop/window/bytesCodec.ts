import type { BytesCodec } from '../../common/bridge/plainData'

export const bytesCodec: BytesCodec = {
  encode: (bytes) => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64'),
  // A copy of its own: a Buffer may be a part of a larger pool, which whoever asks for `buffer` would then get.
  decode: (text) => new Uint8Array(Buffer.from(text, 'base64')),
}
