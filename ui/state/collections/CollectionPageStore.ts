import { create } from 'zustand'
import type { Id } from '../../../common/records'
import { accountStoreRegister } from '../account/accountStores'
import type { CollectionView } from './CollectionView'

export type CollectionTab = 'grid' | 'timeline'

interface CollectionPageData {
  collection: CollectionView | null
  collectionId: Id | null
  activeTab: CollectionTab
  isLoading: boolean
}

export interface CollectionPageState extends CollectionPageData {
  setCollectionPageCollection(collection: CollectionView | null, collectionId: Id | null): void
  setCollectionPageTab(tab: CollectionTab): void
  setCollectionPageLoading(isLoading: boolean): void
  resetCollectionPage(): void
}

const pageClosed: CollectionPageData = { collection: null, collectionId: null, activeTab: 'timeline', isLoading: false }

/** The collection on show and its view. */
export const useCollectionPageStore = create<CollectionPageState>()((set) => ({
  ...pageClosed,
  setCollectionPageCollection: (collection, collectionId) => set({ collection, collectionId }),
  setCollectionPageTab: (activeTab) => set({ activeTab }),
  setCollectionPageLoading: (isLoading) => set({ isLoading }),
  resetCollectionPage: () => set(pageClosed),
}))

accountStoreRegister(() => useCollectionPageStore.getState().resetCollectionPage())
