import { vi } from 'vitest'
import type { Emulator, EmulatorCore, InstalledCore, InstalledUserEmulator } from '../../common/records'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import type { IpcAnswers } from './ipcStandIn'
import { programOpen } from './programOpen'

export interface EmulatorShown {
  /** Of the catalogue. */
  emulator: Partial<Omit<Emulator, 'cores'>> & { cores?: Partial<EmulatorCore>[] }
  systemCodes: string[]
  /** As the player has it. */
  installed?: Partial<Omit<InstalledUserEmulator, 'installedCores'>> & { installedCores?: Partial<InstalledCore>[] }
  /** Opens its page on this tab, or another page. */
  tab?: string
  path?: string
  answers?: IpcAnswers
}

/** Opens the page of an emulator that is installed as "mine". What the service is told of it is in `changes`. */
export async function emulatorPageOpen({ emulator, systemCodes, installed, tab, path, answers = {} }: EmulatorShown) {
  useUserEmulatorStore.setState(useUserEmulatorStore.getInitialState(), true)
  const catalogued = {
    id: 'catalogued',
    title: 'Emulator',
    os: 'LINUX',
    kind: 'STANDALONE',
    path: 'emulator',
    systemEmulators: systemCodes.map((code) => ({ system: { code, biosRequired: 1 } })),
    ...emulator,
  }
  const mine = {
    userEmulatorId: 'mine',
    emulatorId: catalogued.id,
    emulatorKind: catalogued.kind,
    path: '/mine',
    supportedSystems: systemCodes,
    installedCores: [],
    ...installed,
  }
  const changes: object[] = []
  const program = await programOpen({
    path: path ?? `/settings/emulators/emulator?id=mine&tab=${tab}`,
    stored: { TOKEN: 'good' },
    answers: {
      ...answers,
      apiApp: { appPathGet: () => '/data', ...answers.apiApp },
      apiEmulator: { resourceLocationsGet: () => [], ...answers.apiEmulator },
      apiVantor: {
        userEmulatorsGet: () =>
          ({
            installCatalog: { emulators: [catalogued], availableEmulators: [catalogued] },
            installedUserEmulators: [Object.assign(mine, ...changes)],
          }) as never,
        userEmulatorUpdate: (id, change) => {
          changes.push(change)
          return { id } as never
        },
        ...answers.apiVantor,
      },
    },
  })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  return { ...program, changes }
}
