/*
 * Stores uploaded pictures as a record plus content under one shared id, and removes both again by
 * the path handed out. The type comes from the bytes, not from the sent file name.
 */
import type { UploadedFile } from '../http/multipart'
import { Refusal } from '../http/Refusal'
import { idNew } from '../store/ids'
import type { Store } from '../store/Store'

/** Keeps an uploaded picture and returns its path among the public media. */
export function uploadStore(store: Store, kind: string, file: UploadedFile | undefined): string {
  if (!file?.bytes.length) throw new Refusal(400, 'No file was sent')
  const extension = pictureExtension(file.bytes)
  if (!extension) throw new Refusal(400, 'Only PNG, JPEG, WebP and GIF pictures can be used')
  const id = idNew()
  store.insert('upload', { id, kind, fileName: `${id}.${extension}`, mime: `image/${extension}` })
  store.contentPut(id, file.bytes)
  return `/media/upload/${id}.${extension}`
}

function pictureExtension(bytes: Buffer): string | undefined {
  // Latin-1 turns each byte into one character, so signatures compare as text. Twelve bytes reach
  // the end of "WEBP", which follows "RIFF" and a four-byte length.
  const start = bytes.toString('latin1', 0, 12)
  if (start.startsWith('\x89PNG')) return 'png'
  if (start.startsWith('\xff\xd8\xff')) return 'jpeg'
  if (start.startsWith('GIF8')) return 'gif'
  if (start.startsWith('RIFF') && start.endsWith('WEBP')) return 'webp'
  return undefined
}

/** Forgets a picture that `uploadStore` has kept. Other paths are left alone. */
export function uploadRemove(store: Store, path: string | null | undefined) {
  // Paths of another form, null included, give no id and end the call here.
  const id = /^\/media\/upload\/([\w-]+)\.\w+$/.exec(path ?? '')?.[1]
  if (!id) return
  store.remove('upload', id)
  store.contentRemove(id)
}
