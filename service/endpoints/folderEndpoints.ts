/*
 * Lists, adds and removes the folders that hold a computer's game files. Ordinary folders are
 * stored records, while Steam has none: its entry is made up from the files that carry its folder
 * id. File numbers are counted for each answer and not stored. Removing a folder also removes the
 * records of its files.
 */
import type { SystemCodeType } from '../../common/enumerations'
import type { UserFolder } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound } from '../http/Refusal'
import { idOf } from '../store/ids'
import type { StoredRecords } from '../store/recordKinds'
import { STEAM_FOLDER, userFilesRemove } from './userFiles'

const folderRecord = ({ store }: ServiceCall, folder: StoredRecords['userFolder']): UserFolder => ({
  id: folder.id,
  path: folder.path,
  systemCode: folder.systemCode,
  numFiles: store.count('userFile', { folderId: folder.id }),
})

function ownFolder({ store, account }: ServiceCall, id: string) {
  const folder = store.get('userFolder', id)
  // A folder that does not exist and one of another account get the same answer.
  if (folder?.accountId !== account.id) throw notFound('Folder')
  return folder
}

export const folderEndpoints = [
  endpoint('GET /account/folders', (call) => {
    const { store, account, computerName, query } = call
    const systemCode = query.text('systemCode')
    const owner = { accountId: account.id, computerName }
    const data = store.find('userFolder', { ...owner, systemCode }).map((folder) => folderRecord(call, folder))
    const numFiles = store.count('userFile', { ...owner, systemCode: 'PC', folderId: STEAM_FOLDER })
    // Steam is listed only while it has files here, and only if the call asks for PC or for no
    // system in particular.
    if (numFiles && (!systemCode || systemCode === 'PC'))
      data.push({ id: STEAM_FOLDER, path: 'Steam', systemCode: 'PC', numFiles })
    return { data, total: data.length }
  }),

  endpoint('POST /account/folders', (call) => {
    const { store, account, computerName = '', body } = call
    const systemCode = body.textRequired('systemCode') as SystemCodeType
    // Checked before anything is stored, so no folder is added for an unknown system.
    if (!store.get('system', systemCode)) throw notFound('System')
    const folder = { accountId: account.id, computerName, systemCode, path: body.textRequired('path') }
    // A folder that is added again gets its old id. Its files then keep theirs, and the player's saves stay attached.
    const id = idOf('userFolder', [account.id, computerName, systemCode, folder.path].join('\n'))
    // Adding a folder that is still there returns its record and makes no second one.
    return folderRecord(call, store.first('userFolder', folder) ?? store.insert('userFolder', { id, ...folder }))
  }),

  endpoint('GET /account/folders/{folderId}', (call) => folderRecord(call, ownFolder(call, call.params.folderId))),

  endpoint('DELETE /account/folders/{folderId}', (call) => {
    const { store, account, computerName, params } = call
    const id = params.folderId
    // Has to be tested before ownFolder, which would find no record for Steam and refuse.
    if (id === STEAM_FOLDER) {
      // All accounts and computers share this folder id, so the removal must be narrowed to the
      // caller's own files.
      const owner = { accountId: account.id, computerName, systemCode: 'PC' }
      userFilesRemove(store, { ...owner, folderId: STEAM_FOLDER })
    } else {
      // The ownership check must come before the files are removed, because that removal goes by
      // the folder id alone.
      store.remove('userFolder', ownFolder(call, id).id)
      userFilesRemove(store, { folderId: id })
    }
    return { id }
  }),
]
