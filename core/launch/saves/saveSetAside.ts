import { join } from 'node:path'
import type { SavePlace } from './SavePlace'
import { type SaveParts, saveLog } from './saveParts'
import { type SaveSet, saveSetCopy } from './saveSet'

/** Copies the save to `kept-saves`, and shows the player a notice that can put it back. Returns the notice's id. */
export async function saveSetAside(
  { notices, userDataFolder }: Pick<SaveParts, 'notices' | 'userDataFolder'>,
  place: SavePlace,
  { folder, names }: SaveSet,
  { account, text }: { account: string; text: string },
): Promise<string> {
  const time = new Date().toISOString().replace(/[:.]/g, '-')
  const id = join(place.keptFolder, time)
  const kept = join(userDataFolder, 'kept-saves', id)
  await saveSetCopy({ folder, names }, kept)
  saveLog(`the save of ${place.title} is set aside in ${kept}`)
  notices.add(account, id, text, { place, files: { folder: kept, names } })
  return id
}
