// How often the in-app emulator saves by itself, for each system.

import { create } from 'zustand'
import { StorageKey, SystemCodeType } from '../../../common/enumerations'
import { isRecord } from '../../../common/isRecord'
import { cacheMirrorCreate } from '../loader/cacheMirror'

export interface AutoSaveConfig {
  enabled: boolean
  intervalSeconds: number
  /** How many auto-saves of a game are kept on this computer. The oldest goes for the next. */
  maxStates: number
}

export type AutoSaveOverride = Partial<Pick<AutoSaveConfig, 'enabled' | 'intervalSeconds'>>

type Overrides = Partial<Record<SystemCodeType, AutoSaveOverride>>

interface UserFileStatesState {
  /** While an auto-save is being taken, the next one waits. */
  isAutoSaving: boolean
  /** The player's own intervals and limits, by system. */
  autoSaveOverridesBySystem: Overrides
  setAutoSaving(isAutoSaving: boolean): void
  /** Reads them once; every later call waits for the same work. */
  initAutoSaveOverrides(): Promise<void>
  setAutoSaveSystemOverride(systemCode: SystemCodeType, changes: AutoSaveOverride): void
  clearAutoSaveSystemOverride(systemCode: SystemCodeType): void
  getConfigForSystem(systemCode: string): AutoSaveConfig
}

export const AUTO_SAVE_INTERVALS = [15, 30, 60, 90, 120]

const usual: AutoSaveConfig = { enabled: true, intervalSeconds: 30, maxStates: 20 }
const quick: AutoSaveConfig = { enabled: true, intervalSeconds: 15, maxStates: 30 }
// Save states of these systems are large, and taking one stops the picture for a moment.
const heavy: AutoSaveConfig = { enabled: false, intervalSeconds: 90, maxStates: 10 }
const defaults: Partial<Record<string, AutoSaveConfig>> = {
  NES: quick,
  SNES: quick,
  GB: quick,
  GBC: quick,
  GBA: quick,
  GENESIS: quick,
  SMS: quick,
  GG: quick,
  PCECD: { enabled: false, intervalSeconds: 120, maxStates: 20 },
  PS1: { enabled: false, intervalSeconds: 120, maxStates: 10 },
  N64: heavy,
  DS: heavy,
}

export const autoSaveDefaultsForSystem = (systemCode: string): AutoSaveConfig => defaults[systemCode] ?? usual

/** The nearest interval on offer, and the smaller of two that are equally near. */
export const autoSaveIntervalNearest = (seconds: number): number =>
  AUTO_SAVE_INTERVALS.reduce((best, next) => (Math.abs(next - seconds) < Math.abs(best - seconds) ? next : best))

export const isSystemCode = (value: unknown): value is SystemCodeType =>
  typeof value === 'string' && Object.hasOwn(SystemCodeType, value)

/** Keeps only what is valid: the stored record may hold anything. */
function overridesRead(stored: unknown): Overrides {
  const overrides: Overrides = {}
  for (const [systemCode, value] of Object.entries(isRecord(stored) ? stored : {})) {
    if (!isSystemCode(systemCode) || !isRecord(value)) continue
    const override: AutoSaveOverride = {}
    if (typeof value.enabled === 'boolean') override.enabled = value.enabled
    if (Number.isFinite(value.intervalSeconds))
      override.intervalSeconds = autoSaveIntervalNearest(value.intervalSeconds as number)
    if (Object.keys(override).length) overrides[systemCode] = override
  }
  return overrides
}

const mirror = cacheMirrorCreate(StorageKey.SYSTEMS_AUTO_SAVE)

export const useUserFileStatesStore = create<UserFileStatesState>()((set, get) => {
  let loading: Promise<void> | null = null

  const overridesSet = (autoSaveOverridesBySystem: Overrides) => {
    set({ autoSaveOverridesBySystem })
    mirror.writeSoon(Object.keys(autoSaveOverridesBySystem).length ? autoSaveOverridesBySystem : null)
  }

  return {
    isAutoSaving: false,
    autoSaveOverridesBySystem: {},
    setAutoSaving: (isAutoSaving) => set({ isAutoSaving }),

    initAutoSaveOverrides() {
      loading ??= ipc.apiLocalStorage.get(StorageKey.SYSTEMS_AUTO_SAVE).then(
        // Changes that the player made while the stored ones were read are newer.
        (stored) =>
          set(({ autoSaveOverridesBySystem }) => ({
            autoSaveOverridesBySystem: { ...overridesRead(stored), ...autoSaveOverridesBySystem },
          })),
        (error) => console.error('[UserFileStatesStore] Failed to load SYSTEMS_AUTO_SAVE:', error),
      )
      return loading
    },

    setAutoSaveSystemOverride(systemCode, changes) {
      const { autoSaveOverridesBySystem: held } = get()
      overridesSet({ ...held, [systemCode]: { ...held[systemCode], ...changes } })
    },
    clearAutoSaveSystemOverride(systemCode) {
      const { [systemCode]: _, ...others } = get().autoSaveOverridesBySystem
      overridesSet(others)
    },
    getConfigForSystem: (systemCode) => ({
      ...autoSaveDefaultsForSystem(systemCode),
      ...get().autoSaveOverridesBySystem[systemCode as SystemCodeType],
    }),
  }
})
