import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { UserFileSaveInput, UserFileSavesCalls } from '../../common/channel/saves'
import type { Id, UserFileSave } from '../../common/records'
import type { ServiceAnswer } from '../../common/serviceAnswer'
import { loggerGet } from '../system/LoggerApi'
import { latestSaveOf, saveBytesGet } from './saveBytes'
import { serviceClientOf } from './table/ServiceClient'
import { fileSavesTable } from './table/savesTable'

/** Save files that games write themselves (battery saves, memory), kept in the cloud by slot. */
export class UserFileSavesApi extends serviceClientOf(fileSavesTable) implements ServiceOf<UserFileSavesCalls> {
  async userFileSaveLatestGet(userFileId: Id, slot?: number | null): Promise<UserFileSave | null> {
    const query = { userFileId, slot: slot ?? 0, limit: 1, page: 1 }
    const save = latestSaveOf(await this.userFileSavesGet(query))
    const place = `userFileId=${userFileId} slot=${query.slot}`
    loggerGet().info(
      save
        ? `[SRAM][launch] latest cloud save resolved ${place} saveId=${save.id} fileName=${save.fileName ?? 'unknown'} size=${save.size}`
        : `[SRAM][launch] no cloud save ${place}`,
    )
    return save
  }

  async userFileSaveCreate(save: UserFileSaveInput): Promise<ServiceAnswer<UserFileSave> | null> {
    const saveBase64 = saveBytesGet(save, 'userFileSaveCreate')
    if (saveBase64 === null) return null
    const { userFileId, userGameId = null, systemCode, slot, kind, fileName = null, importedFromScan } = save
    return this.apiBase._apiPost('/account/file-saves', {
      userFileId,
      userGameId,
      systemCode,
      slot: slot ?? 0,
      kind: kind ?? 'RAW',
      fileName,
      saveBase64,
      importedFromScan: importedFromScan === true,
    }) as Promise<ServiceAnswer<UserFileSave>>
  }
}
