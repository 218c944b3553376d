import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { UserEmulatorSaveInput, UserEmulatorSavesCalls } from '../../common/channel/saves'
import type { Id, UserEmulatorSave } from '../../common/records'
import type { ServiceAnswer } from '../../common/serviceAnswer'
import { latestSaveOf, saveBytesGet } from './saveBytes'
import { serviceClientOf } from './table/ServiceClient'
import { emulatorSavesTable } from './table/savesTable'

/** Saves that belong to an emulator as a whole, such as memory cards, kept by slot. */
export class UserEmulatorSavesApi
  extends serviceClientOf(emulatorSavesTable)
  implements ServiceOf<UserEmulatorSavesCalls>
{
  async userEmulatorSaveLatestGet(userEmulatorId: Id, slot?: number | null): Promise<UserEmulatorSave | null> {
    return latestSaveOf(await this.userEmulatorSavesGet({ userEmulatorId, slot: slot ?? 0, limit: 1, page: 1 }))
  }

  async userEmulatorSaveCreate(save: UserEmulatorSaveInput): Promise<ServiceAnswer<UserEmulatorSave> | null> {
    const saveBase64 = saveBytesGet(save, 'userEmulatorSaveCreate')
    if (saveBase64 === null) return null
    const { userEmulatorId, emulatorId, os, slot, fileName = null, importedFromScan } = save
    return this.apiBase._apiPost('/account/emulator-saves', {
      userEmulatorId,
      emulatorId,
      os,
      slot: slot ?? 0,
      fileName,
      saveBase64,
      importedFromScan: importedFromScan === true,
    }) as Promise<ServiceAnswer<UserEmulatorSave>>
  }
}
