import { useEffect, useLayoutEffect, useState } from 'react'
import { UsageEntityType, UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { Id } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { usageEventRecord } from '../achievements/usageEvents'
import { useAnswerWait } from '../loader/useAnswerWait'
import { type CollectionTab, useCollectionPageStore } from './CollectionPageStore'
import { type CollectionView, userCollectionToCollectionView } from './CollectionView'

export type CollectionScope = 'user' | 'discover'

interface CollectionPageAddress {
  id: Id | null
  scope: CollectionScope
  /** The view that the address asks for, if it does. */
  tab: CollectionTab | null
}

/** Puts the collection of the address into the store for as long as the page is open. */
export function useCollectionPageLoad({ id, scope, tab }: CollectionPageAddress): {
  isLoading: boolean
  retry: () => void
} {
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)

  // A layout effect, because the first paint would show that there is no collection.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt loads again.
  useLayoutEffect(() => {
    setHasFailed(false)
    const store = useCollectionPageStore.getState()
    if (!id) {
      store.setCollectionPageCollection(null, null)
      store.setCollectionPageLoading(false)
      return
    }
    let isCurrent = true
    store.setCollectionPageLoading(true)
    collectionLoad(id, scope)
      .then(
        (collection) => {
          if (!isCurrent) return
          store.setCollectionPageCollection(collection, id)
          if (tab) store.setCollectionPageTab(tab)
          viewRecord(id)
        },
        (error) => {
          if (!isCurrent) return
          console.error('Error fetching collection:', error)
          store.setCollectionPageCollection(null, null)
          setHasFailed(true)
        },
      )
      .finally(() => {
        if (isCurrent) store.setCollectionPageLoading(false)
      })
    return () => {
      isCurrent = false
    }
  }, [id, scope, tab, attempt])

  useEffect(() => () => useCollectionPageStore.getState().resetCollectionPage(), [])

  const retry = () => setAttempt(attempt + 1)
  const isWaiting = useCollectionPageStore((state) => state.isLoading)
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting,
    hasFailed,
    attempt: `${attempt} ${scope} ${id}`,
    onBack: () => {
      if (hasFailed || isLate) retry()
    },
  })
  return { isLoading: isWaiting && !isGivenUp, retry }
}

export async function collectionLoad(id: Id, scope: CollectionScope): Promise<CollectionView> {
  if (scope === 'user')
    return userCollectionToCollectionView(serviceContentOrThrow(await ipc.apiVantor.userCollectionGet(id)))
  const collection = serviceContentOrThrow(await ipc.apiVantor.collectionGet(id))
  return { ...collection, collectionGames: collection.collectionGames ?? [] }
}

function viewRecord(id: Id): void {
  usageEventRecord({
    uid: id,
    source: UsageEventSource.APP,
    event: UsageEventType.COLLECTION_VIEW,
    entityType: UsageEntityType.COLLECTION,
    entityId: id,
  }).catch((error) => console.error('[CollectionPage] The view could not be recorded:', error))
}
