// Loads the input of worker jobs from the service. A failed request fails the job: it must not pass for an empty
// library.
import type { SystemCodeType } from '../../../common/enumerations'
import { STEAM_FOLDER_ID } from '../../../common/library/steamGames'
import type { System, UserFile, UserFolder } from '../../../common/records'
import { apiListOrThrow, type ServiceAnswer, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'

export async function systemLoad(vantor: Pick<VantorApi, 'systemGet'>, systemCode: SystemCodeType): Promise<System> {
  const system = serviceAnswerOrThrow(await vantor.systemGet(systemCode))
  if (!system?.code) throw new Error(`The system ${systemCode} could not be loaded`)
  return system
}

/** Leaves out the folder with the id STEAM, which is no real one. */
export async function foldersLoad(
  vantor: Pick<VantorApi, 'userFoldersGet'>,
  systemCode: SystemCodeType,
): Promise<UserFolder[]> {
  const answer = await vantor.userFoldersGet({ systemCode })
  return apiListOrThrow(answer, 'The library folders could not be loaded').filter(({ id }) => id !== STEAM_FOLDER_ID)
}

export const userFilesOf = (answer: ServiceAnswer<{ data: UserFile[] }>): UserFile[] =>
  apiListOrThrow(answer, 'The files of the library could not be loaded')
