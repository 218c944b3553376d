/*
 * Turns bytes into base64 text and back; `atob` gives one character per byte, so its character
 * codes are the bytes.
 */
import type { BytesCodec } from '../../common/bridge/plainData'
import { bytesToBase64 } from '../state/files/bytesToBase64'

export const bytesCodec: BytesCodec = {
  encode: bytesToBase64,
  decode(text) {
    const binary = atob(text)
    const bytes = new Uint8Array(binary.length)
    for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index)
    return bytes
  },
}
