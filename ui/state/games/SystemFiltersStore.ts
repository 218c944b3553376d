import { create } from 'zustand'
import { shallow } from 'zustand/shallow'
import { cardAspectRatioForSystem } from '../systems/cardLayouts'
import { pageLimitForCardSize } from './cardSizes'
import { SYSTEM_FILTERS_DEFAULTS, type SystemFilters } from './SystemFilters'

interface SystemFiltersState {
  /** The records that have been loaded, by system code. */
  filtersMap: ReadonlyMap<string, SystemFilters>
  /** The record of a system, or its defaults while none is loaded. */
  getFilters(systemCode: string): SystemFilters
  initSystemFilters(systemCode: string): Promise<void>
  /** Changes the record and stores it. One that is not loaded yet is loaded first, so that nothing stored is lost. */
  updateSystemFilters(systemCode: string, changes: Partial<SystemFilters>): void
}

const SAVE_DELAY_MS = 100

const storageKey = (systemCode: string) => `FILTERS_SYSTEM_${systemCode}`

const defaultsBySystem = new Map<string, SystemFilters>()

/** Returns the same object on every call, so that components which show it do not render for nothing. */
function defaultsOf(systemCode: string): SystemFilters {
  const held = defaultsBySystem.get(systemCode)
  if (held) return held
  const defaults = { ...SYSTEM_FILTERS_DEFAULTS, cardAspectRatio: cardAspectRatioForSystem(systemCode) }
  defaultsBySystem.set(systemCode, defaults)
  return defaults
}

export const useSystemFiltersStore = create<SystemFiltersState>()((set, get) => {
  const loads = new Map<string, Promise<void>>()
  const saveTimers = new Map<string, ReturnType<typeof setTimeout>>()

  const recordSet = (systemCode: string, filters: SystemFilters) =>
    set({ filtersMap: new Map(get().filtersMap).set(systemCode, filters) })

  const recordLoad = async (systemCode: string) => {
    const stored = await ipc.apiLocalStorage.get(storageKey(systemCode)).catch((error) => {
      console.error(`[SystemFiltersStore] The filters of ${systemCode} could not be read:`, error)
    })
    const { cardAspectRatio } = defaultsOf(systemCode)
    recordSet(systemCode, { ...defaultsOf(systemCode), ...(stored as Partial<SystemFilters>), cardAspectRatio })
  }

  const saveSoon = (systemCode: string) => {
    clearTimeout(saveTimers.get(systemCode))
    const save = () => {
      const { cardAspectRatio, ...stored } = get().getFilters(systemCode)
      ipc.apiLocalStorage.set(storageKey(systemCode), stored).catch((error) => {
        console.error(`[SystemFiltersStore] The filters of ${systemCode} could not be stored:`, error)
      })
    }
    saveTimers.set(systemCode, setTimeout(save, SAVE_DELAY_MS))
  }

  return {
    filtersMap: new Map(),

    getFilters: (systemCode) => get().filtersMap.get(systemCode) ?? defaultsOf(systemCode),

    initSystemFilters: async (systemCode) => {
      if (get().filtersMap.has(systemCode)) return
      const load = loads.get(systemCode) ?? recordLoad(systemCode).finally(() => loads.delete(systemCode))
      loads.set(systemCode, load)
      await load
    },

    updateSystemFilters: (systemCode, changes) => {
      const held = get().filtersMap.get(systemCode)
      if (!held) {
        void get()
          .initSystemFilters(systemCode)
          .then(() => get().updateSystemFilters(systemCode, changes))
        return
      }
      const { cardAspectRatio } = held
      const changed = { ...held, ...changes, cardAspectRatio }
      changed.limit = pageLimitForCardSize(changed.cardSize)
      if (shallow(changed, held)) return
      recordSet(systemCode, changed)
      saveSoon(systemCode)
    },
  }
})

export const useSystemFilters = (systemCode: string): SystemFilters =>
  useSystemFiltersStore((state) => state.getFilters(systemCode))

/** Whether the system's stored record has been read. */
export const useSystemFiltersAreLoaded = (systemCode: string): boolean =>
  useSystemFiltersStore((state) => state.filtersMap.has(systemCode))
