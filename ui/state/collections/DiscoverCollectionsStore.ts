import { create } from 'zustand'
import type { Collection } from '../../../common/records'
import { accountStoreRegister } from '../account/accountStores'

export type DiscoverTab = 'collections' | 'franchises'

/** A tab's list as it was left. */
export interface DiscoverListState {
  /** The letter and the text, as typed, that the list was loaded with. */
  startingLetter: string
  search: string
  collections: Collection[]
  nextPage: number
  hasMore: boolean
  /** Only the TV mode selects a tile. */
  selectedIndex: number
  scrollOffset: number
  hasLoaded: boolean
}

type OfTab<Value> = Record<DiscoverTab, Value>

interface DiscoverData {
  /** Empty for all; one for both tabs and for the TV mode. */
  startingLetter: string
  desktopSearches: OfTab<string>
  desktopStates: OfTab<DiscoverListState>
  bigPictureSearches: OfTab<string>
  bigPictureStates: OfTab<DiscoverListState>
}

export interface DiscoverCollectionsState extends DiscoverData {
  startingLetterSet(letter: string): void
  desktopSearchSet(tab: DiscoverTab, text: string): void
  desktopStateSave(tab: DiscoverTab, state: Partial<DiscoverListState>): void
  bigPictureSearchSet(tab: DiscoverTab, text: string): void
  bigPictureStateSave(tab: DiscoverTab, state: Partial<DiscoverListState>): void
}

export const DISCOVER_LIST_FRESH: DiscoverListState = {
  startingLetter: '',
  search: '',
  collections: [],
  nextPage: 1,
  hasMore: true,
  selectedIndex: 0,
  scrollOffset: 0,
  hasLoaded: false,
}

const bothTabs = <Value>(value: Value): OfTab<Value> => ({ collections: value, franchises: value })

const discoverFresh: DiscoverData = {
  startingLetter: '',
  desktopSearches: bothTabs(''),
  desktopStates: bothTabs(DISCOVER_LIST_FRESH),
  bigPictureSearches: bothTabs(''),
  bigPictureStates: bothTabs(DISCOVER_LIST_FRESH),
}

/** Where the player was among the curated collections, so that coming back needs no request. */
export const useDiscoverCollectionsStore = create<DiscoverCollectionsState>()((set) => {
  const searchSet = (field: 'desktopSearches' | 'bigPictureSearches') => (tab: DiscoverTab, text: string) =>
    set((state) => ({ [field]: { ...state[field], [tab]: text } }))
  const stateSave =
    (field: 'desktopStates' | 'bigPictureStates') => (tab: DiscoverTab, list: Partial<DiscoverListState>) =>
      set((state) => ({ [field]: { ...state[field], [tab]: { ...DISCOVER_LIST_FRESH, ...list, hasLoaded: true } } }))
  return {
    ...discoverFresh,
    startingLetterSet: (startingLetter) => set({ startingLetter }),
    desktopSearchSet: searchSet('desktopSearches'),
    desktopStateSave: stateSave('desktopStates'),
    bigPictureSearchSet: searchSet('bigPictureSearches'),
    bigPictureStateSave: stateSave('bigPictureStates'),
  }
})

accountStoreRegister(() => useDiscoverCollectionsStore.setState(discoverFresh))
