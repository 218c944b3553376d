/*
 * Shows popular games as a grid with one collection per system. The loader's answer is put in
 * order by the same function as on the dashboard, but without its maximum, so the row's limit of
 * seven doesn't apply here. One ordered array feeds the count, the cards and the opening, so an
 * index means the same collection in all three.
 */
import { useCallback, useMemo } from 'react'
import { nounOf } from '../../../common/countText'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureListBody } from '../../bigPictureKit/BigPictureListBody'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPictureCollectionCard } from '../../bigPictureKit/cards'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { popularLoader } from '../../state/collections/popularLoader'
import { orderPopularSystemCollections, popularCollectionLabel } from '../../state/collections/popularSystemCollections'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

/** What others play most, for each system a collection: the player's own systems first. */
export function BigPicturePopularGamesPage() {
  const list = useLoaded(popularLoader)
  const { value, isLoading, error } = list
  const { navigate } = useHistoryNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()
  // Empty until the answer is there. Memoized so that open and renderCard, which depend on the
  // array, change with the answer and not at each render.
  const collections = useMemo(
    () => (value ? orderPopularSystemCollections(value.collections, value.userCodes, value.communityCodes) : []),
    [value],
  )
  // The index must be below collections.length, as there is no check for a missing entry.
  const open = useCallback(
    (index: number) => navigate(`/bigPicture/collections?collectionId=${collections[index]!.id}`),
    [navigate, collections],
  )
  const { gridProps, actionHandle } = useGridPage({ count: collections.length, onOpen: open, list })
  // The sub page gets an action only if the grid did not handle it.
  useScreenInput((action) => actionHandle(action) || handleSubPageInput(action))

  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: GridCardSize) => {
      // The card gets a copy with the system's label as its name, so the loaded record, which the
      // dashboard reads from the same loader, keeps its own name.
      const collection = collections[index]!
      return (
        <BigPictureCollectionCard
          collection={{ ...collection, name: popularCollectionLabel(collection) }}
          isHighlighted={isHighlighted}
          width={width}
          onClick={() => open(index)}
        />
      )
    },
    [collections, open],
  )
  // Without a value the header gets no stats, so it doesn't show 0 systems during loading or after
  // an error.
  return (
    <>
      <BigPicturePageHeader
        title="Popular"
        titleAccent="Games by System"
        stats={value && [{ value: collections.length, label: nounOf(collections.length, 'system') }]}
      />
      <BigPictureListBody
        count={collections.length}
        isLoading={isLoading}
        error={error}
        emptyTitle="No popular games by system found"
        emptyText="Popular games by system will appear here after stats are generated."
      >
        <BigPictureCardGrid {...gridProps} isFocused renderCard={renderCard} />
      </BigPictureListBody>
      <ControllerHintBar hideSortFilter l2R2Label="Switch system" />
    </>
  )
}
