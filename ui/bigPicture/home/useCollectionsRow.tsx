/*
 * Describes a dashboard row of collections that the caller has already loaded, with optional
 * functions for the label and the subtitle of a card. Opening a card leads to the collections
 * page, with the collection named in the address. A loaded value outweighs loading and errors, and
 * the row hides itself only when that value is empty.
 */
import { useMemo } from 'react'
import type { Collection } from '../../../common/records'
import { BigPictureCollectionCard } from '../../bigPictureKit/cards'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import type { DashboardSectionId } from '../../state/bigPicture/BigPictureRoutes'
import type { KeyedLoadState } from '../../state/loader/keyedLoader'

const WIDTH = 220

interface CollectionsRowOptions {
  id: DashboardSectionId
  title: string
  contextLabel: string
  loadingCount: number
  loaded: KeyedLoadState<Collection[]>
  /**
   * This and subtitleGet are dependencies of the memo, so a function made anew at each render
   * would rebuild the row each time.
   */
  labelGet?: (collection: Collection) => string
  subtitleGet?: (collection: Collection) => string
}

/**
 * Defined outside the hook so that the default stays the same function between renders.
 */
const nameOf = ({ name }: Collection) => name

/** A row of collections, each of which leads to its games. */
export function useCollectionsRow({
  id,
  title,
  contextLabel,
  loadingCount,
  loaded: { value, isLoading, error },
  labelGet = nameOf,
  subtitleGet,
}: CollectionsRowOptions): DashboardRow {
  return useMemo(() => {
    const collections = value ?? []
    return {
      id,
      title,
      isShown: !value || collections.length > 0,
      isLoading: isLoading && !value,
      error: value ? undefined : error,
      cardWidth: WIDTH,
      cardHeight: 340,
      itemCount: collections.length,
      loadingCount,
      contextLabel,
      renderCard: (index, isHighlighted) => {
        // The card gets a copy with the label as its name, which leaves the loaded record
        // unchanged.
        const collection = collections[index]!
        return (
          <BigPictureCollectionCard
            key={collection.id}
            collection={{ ...collection, name: labelGet(collection) }}
            subtitle={subtitleGet?.(collection)}
            isHighlighted={isHighlighted}
            width={WIDTH}
          />
        )
      },
      itemOpen: (index, { navigate }) => {
        const { id: collectionId, scope } = collections[index]!
        // Every scope other than "user" is sent as "discover", so the page receives one of just
        // two values.
        const query = new URLSearchParams({ collectionId, scope: scope === 'user' ? 'user' : 'discover' })
        navigate(`/bigPicture/collections?${query}`)
      },
    }
  }, [value, isLoading, error, id, title, contextLabel, loadingCount, labelGet, subtitleGet])
}
