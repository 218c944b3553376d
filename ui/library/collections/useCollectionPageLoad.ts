/*
 * Fetches a collection and hands it on through the page store, which also holds the loading flag
 * and the open tab. One effect loads whenever the address or the attempt counter changes, and a
 * second one empties the store on leaving. A third raises the counter when the service is online
 * and nothing is held or under way.
 */
import { useCallback, useEffect, useState } from 'react'
import { UsageEntityType, UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { Id } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { usageEventRecord } from '../../state/achievements/usageEvents'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { shellLogAdd } from '../../state/log/uiLog'
import { type CollectionTab, useCollectionPageStore } from './CollectionPageStore'
import { type CollectionView, userCollectionToCollectionView } from './CollectionView'

export type CollectionScope = 'user' | 'discover'

interface CollectionPageAddress {
  id: Id | null
  scope: CollectionScope
  /** The view that the address asks for, if it does. */
  tab: CollectionTab | null
}

/** Puts the collection of the address into the store for as long as the page is open. Answers how to try again. */
export function useCollectionPageLoad({ id, scope, tab }: CollectionPageAddress): () => void {
  // The number itself means nothing. Raising it is what makes the effect run again for an
  // unchanged address.
  const [attempt, setAttempt] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt loads again.
  useEffect(() => {
    const store = useCollectionPageStore.getState()
    if (!id) {
      store.setCollectionPageCollection(null, null)
      // A load cut short by the change of address no longer lowers the flag itself, so it is done
      // here.
      store.setCollectionPageLoading(false)
      return
    }
    // Belongs to this run of the effect alone. If the address goes from A to B and A answers last,
    // A finds its own flag false and leaves the store to B.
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
          shellLogAdd('error', 'Error fetching collection:')
          store.setCollectionPageCollection(null, null)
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

  const retry = useCallback(() => setAttempt((count) => count + 1), [])
  const { apiIsOnline } = useAppApiStatus()
  useEffect(() => {
    // Read from the store at this moment, not subscribed to. The loading effect stands above and
    // has already raised the flag on the first pass, so opening the page does not load twice.
    const { collection, isLoading } = useCollectionPageStore.getState()
    if (apiIsOnline && !collection && !isLoading) retry()
  }, [apiIsOnline, retry])
  return retry
}

async function collectionLoad(id: Id, scope: CollectionScope): Promise<CollectionView> {
  if (scope === 'user')
    return userCollectionToCollectionView(serviceContentOrThrow(await ipc.apiVantor.userCollectionGet(id)))
  const collection = serviceContentOrThrow(await ipc.apiVantor.collectionGet(id))
  // A collection without a list of games gets an empty one, so readers of the view need no null
  // check.
  return { ...collection, collectionGames: collection.collectionGames ?? [] }
}

/**
 * Nobody waits for this: a failure is logged and the page stays as it is.
 */
function viewRecord(id: Id): void {
  usageEventRecord({
    uid: id,
    source: UsageEventSource.APP,
    event: UsageEventType.COLLECTION_VIEW,
    entityType: UsageEntityType.COLLECTION,
    entityId: id,
  }).catch((error) => console.error('[CollectionPage] The view could not be recorded:', error))
}
