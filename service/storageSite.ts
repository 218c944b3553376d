/*
 * Answers requests for stored files: the path is split into kind, id and file name, the address's
 * signature is checked, and the bytes are then built from store records or read from the stored
 * contents.
 */
import { contentTypeOf } from '../common/http/contentTypeOf'
import { corePackageCreate, emulatorPackageCreate } from './archives/packages'
import { startingPointGet } from './endpoints/challenges/startingPoints'
import type { SiteAnswer } from './http/ServiceServer'
import type { Store } from './store/Store'

const REFUSED = Buffer.from(
  '<?xml version="1.0" encoding="UTF-8"?>\n<Error><Code>AccessDenied</Code><Message>Access Denied</Message></Error>',
)

/** Where the bytes of each kind of stored file come from; every other kind is kept among the stored contents. */
const generated: Record<string, (store: Store, id: string) => Buffer | undefined> = {
  'emulator-files': (store, id) => {
    // Splits at the last dot, so the emulator id may contain dots itself: `a.b.2` gives `a.b` and
    // index 2.
    const [emulatorId, index] = [id.slice(0, id.lastIndexOf('.')), id.slice(id.lastIndexOf('.') + 1)]
    const file = store.get('emulator', emulatorId)?.files[Number(index)]
    return file && Buffer.from(file.content)
  },
  emulators: (store, id) => {
    const emulator = store.get('emulator', id)
    return emulator && emulatorPackageCreate(emulator)
  },
  cores: (store, id) => {
    const core = store.get('emulatorCore', id)
    return core && corePackageCreate(core)
  },
  'challenge-states': (store, id) => startingPointGet(store, id, 'state'),
}

/** Files that only the holder of a signed address may read. */
export const storageSite: SiteAnswer = ({ url, store, addresses }) => {
  // Splitting comes before decoding, so an encoded slash stays inside its part.
  const [kind = '', id = '', fileName = ''] = url.pathname.split('/').slice(2).map(decodeURIComponent)
  if (!addresses.signedIsValid(url)) return { status: 403, mime: 'application/xml', bytes: REFUSED }
  // A kind with a generator does not fall back to the stored contents when its record is missing.
  const bytes = generated[kind] ? generated[kind](store, id) : store.contentGet(id)
  // An empty buffer is truthy, so an empty file is still answered.
  return bytes && { bytes, mime: contentTypeOf(fileName) }
}
