// What the trackers remember of the game file that is played, such as the rooms that the player has seen. Trackers add to
// it and read from it; `trackerDataSync.ts` keeps it at the service.
import { create } from 'zustand'
import { isRecord } from '../../../common/isRecord'
import type { Id } from '../../../common/records'
import { accountStoreRegister } from '../../state/account/accountStores'

export type TrackerData = Record<string, unknown>

interface TrackerDataFields {
  activeFileId: Id | null
  /** By tracker. What this version of the program does not know is kept and sent back as it came. */
  mergedData: TrackerData
  /** Changed since it was last loaded or sent. */
  dirty: boolean
  /** The service's data is in it. Before that, nothing may replace what the service has. */
  hydrated: boolean
}

interface TrackerDataState extends TrackerDataFields {
  /** A file is played whose data is still to come; `unsent` is what the service has not got yet. */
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

const nothing: TrackerDataFields = { activeFileId: null, mergedData: {}, dirty: false, hydrated: false }

const isNumberList = (value: unknown): value is number[] => Array.isArray(value) && value.every(Number.isFinite)

/** Lists of numbers lose nothing; of anything else, the newer one counts. */
export function trackerDataMerge(older: unknown, newer: unknown): unknown {
  if (isNumberList(older) && isNumberList(newer)) return [...new Set([...older, ...newer])].sort((a, b) => a - b)
  if (!isRecord(older) || !isRecord(newer)) return newer
  const merged = { ...older }
  for (const [key, value] of Object.entries(newer))
    merged[key] = Object.hasOwn(older, key) ? trackerDataMerge(older[key], value) : value
  return merged
}

/** The data with a number added to the list at a path, or the very same data when the number is there already. */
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
    ...nothing,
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
    clearSession: () => set(nothing),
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
