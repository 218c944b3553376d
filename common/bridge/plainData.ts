// How values cross between page and core: as JSON, with a note of what JSON cannot say. Bytes stay bytes, and an
// absent value in a list stays absent.

/** Where bytes (with their base64 text) or an absent value belong. */
export interface DataMark {
  at: (string | number)[]
  bytes?: string
  isBuffer?: true
}

export interface PlainData {
  value: unknown
  marks?: DataMark[]
}

export interface BytesCodec {
  encode(bytes: Uint8Array): string
  decode(text: string): Uint8Array
}

export function plainDataPack(value: unknown, codec: BytesCodec): PlainData {
  const marks: DataMark[] = []
  const path: (string | number)[] = []

  function pack(item: unknown): unknown {
    if (typeof item === 'function' || typeof item === 'symbol' || typeof item === 'bigint')
      throw new Error(`A ${typeof item} cannot be sent (${path.join('.')})`)
    if (item === null || typeof item !== 'object') return item
    if (ArrayBuffer.isView(item)) {
      const bytes = new Uint8Array(item.buffer, item.byteOffset, item.byteLength)
      marks.push({ at: [...path], bytes: codec.encode(bytes) })
      return null
    }
    if (Object.prototype.toString.call(item) === '[object ArrayBuffer]') {
      marks.push({ at: [...path], bytes: codec.encode(new Uint8Array(item as ArrayBuffer)), isBuffer: true })
      return null
    }
    if (Array.isArray(item)) return listPack(item)
    if (item instanceof Map || item instanceof Set || item instanceof Promise)
      throw new Error(`A ${item.constructor.name} cannot be sent (${path.join('.')})`)
    if (item instanceof Error) return { name: item.name, message: item.message }
    if (typeof (item as { toJSON?: unknown }).toJSON === 'function') return item
    return recordPack(item as Record<string, unknown>)
  }

  // Containers are copied only when something in them had to be replaced: most values are plain already.
  function listPack(list: unknown[]): unknown[] {
    let copy: unknown[] | null = null
    for (let index = 0; index < list.length; index++) {
      path.push(index)
      const packed = pack(list[index])
      if (packed === undefined) marks.push({ at: [...path] })
      if (packed !== list[index]) {
        copy ??= [...list]
        copy[index] = packed
      }
      path.pop()
    }
    return copy ?? list
  }

  function recordPack(record: Record<string, unknown>): Record<string, unknown> {
    let copy: Record<string, unknown> | null = null
    for (const key of Object.keys(record)) {
      path.push(key)
      const packed = pack(record[key])
      if (packed !== record[key]) {
        copy ??= { ...record }
        copy[key] = packed
      }
      path.pop()
    }
    return copy ?? record
  }

  const packed = pack(value)
  return marks.length ? { value: packed, marks } : { value: packed }
}

export function plainDataUnpack({ value, marks }: PlainData, codec: BytesCodec): unknown {
  const root = { value }
  for (const { at, bytes, isBuffer } of marks ?? []) {
    let holder = root as Record<string | number, unknown>
    let key: string | number = 'value'
    for (const step of at) {
      holder = holder[key] as Record<string | number, unknown>
      key = step
      // Only what the message itself holds may be reached, never a prototype.
      if (!Object.hasOwn(holder, key)) throw new Error('Damaged message')
    }
    const decoded = bytes === undefined ? undefined : codec.decode(bytes)
    holder[key] = isBuffer ? decoded?.buffer : decoded
  }
  return root.value
}
