import { md5 } from './md5'

/** Cartridges of the NES have a header that dumps of the same game do not share. */
const HEADER = { mark: [0x4e, 0x45, 0x53, 0x1a], length: 16 }

/** The hash by which the site of RetroAchievements knows a cartridge. */
export const gameHash = (bytes: Uint8Array): Promise<string> =>
  md5(HEADER.mark.every((byte, at) => bytes[at] === byte) ? bytes.subarray(HEADER.length) : bytes)

export const textHash = (text: string): Promise<string> => md5(new TextEncoder().encode(text))
