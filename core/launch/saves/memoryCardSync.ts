// Memory cards belong to an emulator, not to a game: each slot is exchanged as a save of its own.
import { basename, join } from 'node:path'
import type { LauncherDescriptor, UserEmulatorSave } from '../../../common/records'
import { fileDownloadTo } from '../../files/fileDownload'
import type { LauncherServices } from '../launchers/LauncherBase'
import type { SaveTarget } from './saveExchange'
import { hasContent } from './saveSet'

export const MEMORY_CARDS = [
  { slot: 0, fileName: 'Mcd001.ps2' },
  { slot: 1, fileName: 'Mcd002.ps2' },
]

export function memoryCardTarget(
  { apiVantor }: LauncherServices,
  { id, emulatorId, os, exe }: Pick<LauncherDescriptor, 'id' | 'emulatorId' | 'os' | 'exe'>,
  folder: string,
  { slot, fileName }: { slot: number; fileName: string },
): SaveTarget<UserEmulatorSave> {
  return {
    key: fileName,
    name: `${exe}, ${fileName}`,
    keptFolder: join('emulators', basename(exe)),
    localFind: async () => ({ folder, names: hasContent(join(folder, fileName)) ? [fileName] : [] }),
    latestGet: () => apiVantor.userEmulatorSaveLatestGet(id, slot),
    // The card goes into its slot, whatever it was called on the other computer.
    async cloudFetch({ urlSave }, incoming) {
      await fileDownloadTo(urlSave, join(incoming, fileName))
      return { folder: incoming, names: [fileName] }
    },
    send: ({ folder: copies }) =>
      apiVantor.userEmulatorSaveCreate({
        userEmulatorId: id,
        emulatorId,
        os,
        slot,
        fileName,
        savePath: join(copies, fileName),
      }),
  }
}
