// What the trackers remember of the played game file, such as visited rooms. Trackers read and change it here;
// `trackerDataSync.ts` stores it at the service.
import { create } from 'zustand'
import { isRecord } from '../../../common/isRecord'
import type { Id } from '../../../common/records'
import { accountStoreRegister } from '../../state/account/accountStores'

export type TrackerData = Record<string, unknown>

interface TrackerDataFields {
  activeFileId: Id | null
  /** By tracker key. Data of unknown trackers is kept and sent back unchanged. */
  mergedData: TrackerData
  /** Changed since the data was last loaded or sent. */
  dirty: boolean
  /**
   * The service's data has been loaded and merged. Nothing is sent before that, or it would replace the service's data.
   */
  hydrated: boolean
}

interface TrackerDataState extends TrackerDataFields {
  /**
   * Starts a file's session before the service's data has arrived. `unsent` is data of earlier sessions that is still
   * to be sent.
   */
  openSession(fileId: Id, unsent: TrackerData | undefined): void
  initSession(fileId: Id, data: TrackerData): void
  clearSession(): void
  markClean(): void
  olympusAddVisitedRegion(regionId: number): void
  metroidAddVisitedRoom(areaId: number, roomIndex: number): void
  zelda1AddVisitedRoom(regionKey: string, roomIndex: number): void
  golvelliusAddVisitedScreen(screenIndex: number): void
  phantasyStar1AddVisitedTile(dungeonIndex: number, tileIndex: number): void
  phantasyStar1AddPitTile(dungeonIndex: number, tileIndex: number): void
}

const initialFields: TrackerDataFields = { activeFileId: null, mergedData: {}, dirty: false, hydrated: false }

const isNumberList = (value: unknown): value is number[] => Array.isArray(value) && value.every(Number.isFinite)

/** Merges two versions: lists of numbers are joined, of other values the newer one counts. */
export function trackerDataMerge(older: unknown, newer: unknown): unknown {
  if (isNumberList(older) && isNumberList(newer)) return [...new Set([...older, ...newer])].sort((a, b) => a - b)
  if (!isRecord(older) || !isRecord(newer)) return newer
  const merged = { ...older }
  for (const [key, value] of Object.entries(newer))
    merged[key] = Object.hasOwn(older, key) ? trackerDataMerge(older[key], value) : value
  return merged
}

/** Returns the data with the number added to the list at the path, or the same object when the list has it already. */
function numberAdded(data: TrackerData, [key = '', ...path]: string[], value: number, isSorted: boolean): TrackerData {
  const held = data[key]
  if (path.length) {
    const inner = isRecord(held) ? held : {}
    const changed = numberAdded(inner, path, value, isSorted)
    return changed === inner ? data : { ...data, [key]: changed }
  }
  const list = Array.isArray(held) ? held : []
  if (list.includes(value)) return data
  const longer = [...list, value]
  return { ...data, [key]: isSorted ? longer.sort((a, b) => a - b) : longer }
}

export const useTrackerDataStore = create<TrackerDataState>()((set, get) => {
  const add = (path: string[], value: number, isSorted = true) => {
    const { activeFileId, mergedData } = get()
    if (activeFileId === null) return
    const changed = numberAdded(mergedData, path, value, isSorted)
    if (changed !== mergedData) set({ mergedData: changed, dirty: true })
  }
  return {
    ...initialFields,
    openSession: (activeFileId, unsent) =>
      set({ activeFileId, mergedData: unsent ?? {}, dirty: unsent !== undefined, hydrated: false }),
    initSession: (fileId, data) =>
      set(({ activeFileId, mergedData, dirty }) => {
        const isKept = activeFileId === fileId && dirty
        return {
          activeFileId: fileId,
          mergedData: isKept ? (trackerDataMerge(data, mergedData) as TrackerData) : { ...data },
          dirty: isKept,
          hydrated: true,
        }
      }),
    clearSession: () => set(initialFields),
    markClean: () => set({ dirty: false }),

    olympusAddVisitedRegion: (regionId) => add(['battleOfOlympus', 'visitedRegionIds'], regionId),
    metroidAddVisitedRoom: (areaId, roomIndex) =>
      add(['metroid', 'visitedRoomIndicesByAreaId', String(areaId)], roomIndex),
    zelda1AddVisitedRoom: (regionKey, roomIndex) => {
      if (regionKey) add(['zelda1', 'visitedRoomIndicesByRegion', regionKey], roomIndex)
    },
    golvelliusAddVisitedScreen: (screenIndex) => add(['golvellius', 'visitedScreenIndices'], screenIndex),
    phantasyStar1AddVisitedTile: (dungeonIndex, tileIndex) =>
      add(['phantasyStar1', 'automapVisitedByDungeonIndex', String(dungeonIndex)], tileIndex, false),
    phantasyStar1AddPitTile: (dungeonIndex, tileIndex) =>
      add(['phantasyStar1', 'automapPitTilesByDungeonIndex', String(dungeonIndex)], tileIndex, false),
  }
})

accountStoreRegister(() => useTrackerDataStore.getState().clearSession())

const NO_NUMBERS: readonly number[] = []

/** The list at a path of the file's data, such as the rooms that were visited. What is no list there counts as none. */
export const useTrackerNumbers = (...path: string[]): readonly number[] =>
  useTrackerDataStore(({ mergedData }) => {
    const held = path.reduce<unknown>((data, key) => (isRecord(data) ? data[key] : undefined), mergedData)
    return Array.isArray(held) ? held : NO_NUMBERS
  })
