// Keeps the session and the saved credentials unreadable on disk. The system's per-user protection holds one random
// key, which is fetched at the start and never waited for later; the values themselves are sealed here, so that reading
// one costs nothing. Without such a protection they stay plain, in files that only their owner can read.
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { loggerGet } from '../system/LoggerApi'
import { type KeyHolder, keyHolderOf } from './keyHolder'

const ALGORITHM = 'aes-256-gcm'
const KEY_BYTES = 32
const IV_BYTES = 12
const TAG_BYTES = 16

interface SealedValue {
  $sealed: string
}

export interface SecretProtection {
  /** Until then, nothing can be sealed or opened. False when the system has the key and does not give it out now. */
  keyFetch(): Promise<boolean>
  /** The form in which a value is stored. Without a key, that is the value itself. */
  seal(value: unknown): unknown
  /** The plain value, or none when its key is out of reach or gone. */
  open(stored: unknown): unknown
}

export function secretProtectionOf(userDataFolder: string): SecretProtection {
  return secretProtectionWith(keyHolderOf(userDataFolder))
}

export function secretProtectionWith(holder: KeyHolder | null): SecretProtection {
  let key: Buffer | null = null
  let fetching: Promise<boolean> | null = null
  const keyTake = async () => {
    if (!holder || key) return true
    try {
      const held = await holder.read()
      key = held ? keyFrom(held) : await keyCreate(holder)
      return true
    } catch (error) {
      loggerGet().warn(`[STORES] the key of the stored secrets is out of reach: ${(error as Error).message}`)
      return false
    }
  }
  return {
    keyFetch() {
      fetching ??= keyTake().finally(() => {
        fetching = null
      })
      return fetching
    },
    seal(value) {
      const text = JSON.stringify(value)
      if (!key || text === undefined) return value
      const iv = randomBytes(IV_BYTES)
      const cipher = createCipheriv(ALGORITHM, key, iv)
      const sealed = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
      return { $sealed: Buffer.concat([iv, cipher.getAuthTag(), sealed]).toString('base64') }
    },
    open(stored) {
      if (!isSealed(stored)) return stored
      if (!key) return undefined
      const bytes = Buffer.from(stored.$sealed, 'base64')
      try {
        const decipher = createDecipheriv(ALGORITHM, key, bytes.subarray(0, IV_BYTES), { authTagLength: TAG_BYTES })
        decipher.setAuthTag(bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES))
        const text = Buffer.concat([decipher.update(bytes.subarray(IV_BYTES + TAG_BYTES)), decipher.final()])
        return JSON.parse(text.toString('utf8'))
      } catch (error) {
        loggerGet().warn(`[STORES] a stored secret cannot be read and counts as missing: ${(error as Error).message}`)
        return undefined
      }
    },
  }
}

export function isSealed(value: unknown): value is SealedValue {
  return typeof (value as SealedValue | null | undefined)?.$sealed === 'string'
}

async function keyCreate(holder: KeyHolder): Promise<Buffer | null> {
  try {
    const text = randomBytes(KEY_BYTES).toString('base64')
    await holder.write(text)
    // Only a key that can be read again may seal anything.
    if ((await holder.read()) === text) return keyFrom(text)
    throw new Error('It does not return what it was given')
  } catch (error) {
    loggerGet().warn(`[STORES] secrets are not encrypted, the system's protection failed: ${(error as Error).message}`)
    return null
  }
}

function keyFrom(text: string): Buffer {
  const key = Buffer.from(text, 'base64')
  if (key.length !== KEY_BYTES) throw new Error('The held key has the wrong length')
  return key
}
