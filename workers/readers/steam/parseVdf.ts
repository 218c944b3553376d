// The text format of the Steam client's files: a quoted key with a quoted value, or a quoted key and below it a block
// in braces, each on a line of its own.

/** Has no prototype, so that a key such as `__proto__` is a key like any other. */
export interface VdfBlock {
  [key: string]: string | VdfBlock
}

const KEY_AND_VALUE = /"([^"]+)"(?:\s+"([^"]*)")?/

/** Values stay as written: a backslash of a Windows path stays doubled. */
export function parseVdf(text: string): VdfBlock {
  const top = blockCreate()
  const blocks = [top]
  let keyPending: string | null = null
  for (const line of text.split('\n').map((line) => line.trim())) {
    const block = blocks.at(-1)!
    if (line.startsWith('//')) continue
    if (line === '{') {
      if (keyPending === null) continue
      const inner = blockCreate()
      block[keyPending] = inner
      blocks.push(inner)
      keyPending = null
    } else if (line === '}') {
      // A closing brace without an opening one is ignored, so that the rest of the file is still read.
      if (blocks.length > 1) blocks.pop()
    } else {
      const [, key, value] = KEY_AND_VALUE.exec(line) ?? []
      if (key === undefined) continue
      if (value === undefined) keyPending = key
      else block[key] = value
    }
  }
  return top
}

/** The block under the first of the keys that has one. */
export function blockGet(block: VdfBlock, ...keys: string[]): VdfBlock | undefined {
  return keys.map((key) => block[key]).find((value) => typeof value === 'object')
}

/** The text under a key; empty when there is none. */
export function textGet(block: VdfBlock, key: string): string {
  const value = block[key]
  return typeof value === 'string' ? value : ''
}

const blockCreate = (): VdfBlock => Object.create(null)
