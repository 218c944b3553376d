/*
 * Lists the challenge sets in tabs by progress and opens the chosen one in a dialog. The loaded
 * sets are sorted and filtered into the shown list, whose indexes the grid, its highlight and its
 * open handler share. The tab and the id of the open set are kept as screen state, so they outlast
 * a visit to a stage. While a dialog is open, the page leaves input to it and the grid loses its
 * focus.
 */
import { useCallback, useEffect, useMemo } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { nounOf } from '../../../common/countText'
import type { ChallengeSet } from '../../../common/records'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureListBody } from '../../bigPictureKit/BigPictureListBody'
import { ChipRow } from '../../bigPictureKit/ChipRow'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { canAuthorChallenges } from '../../state/account/permissions'
import { BIG_PICTURE_CHALLENGES_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { useChallengeSets } from '../../state/challenges/useChallengeSets'
import { useScreenState } from '../../state/navigation/screenPlaces'
import {
  challengeSetsOfTab,
  challengeSetsSort,
  challengeSetTabCounts,
  challengeSetTabs,
} from '../sets/challengeSetList'
import { challengeRunHref } from '../sets/challengeSetProgress'
import { useChallengeRunStart } from '../sets/useChallengeRunStart'
import { BigPictureChallengeSetCard } from './BigPictureChallengeSetCard'
import { BigPictureChallengeSetModal } from './BigPictureChallengeSetModal'
import { challengeGridMetrics } from './challengeGridMetrics'

/**
 * One array for all renders. A new [] each time would change the dependency of the memo for the
 * shown sets and, through it, renderCard.
 */
const NO_SETS: ChallengeSet[] = []

/** The challenge sets on the television. */
export function BigPictureChallengesPage() {
  const runStart = useChallengeRunStart()
  const list = useChallengeSets()
  const { value, isLoading, error } = list
  const sets = value ?? NO_SETS
  const { betaFeatures, userType } = useAuth()
  const isAuthor = canAuthorChallenges(betaFeatures, userType)
  const { handleSubPageInput } = useBigPictureSubPage()
  const [tabIndex, setTabIndex] = useScreenState('tab', 0)
  // A player who comes back from a stage finds the dialog of its set open, with the stage that is next.
  const [selectedId, setSelectedId] = useScreenState<string | null>('set', null)
  useLinkedSetOpen(setSelectedId)

  // Indexes passed to onOpen and renderCard refer to this list and not to the unsorted sets.
  const shown = useMemo(
    () => challengeSetsOfTab(challengeSetsSort(sets, 'az'), challengeSetTabs[tabIndex]!.key),
    [sets, tabIndex],
  )
  // Empty until the sets have loaded. The chips then have no count and the header shows no number,
  // instead of a misleading 0.
  const counts = useMemo(() => (value ? challengeSetTabCounts(value) : []), [value])
  const { gridProps, select, actionHandle } = useGridPage({
    count: shown.length,
    onOpen: (index) => setSelectedId(shown[index]!.id),
    list,
  })
  const tabShow = (index: number) => {
    // Wraps at both ends: from tab 0, "pagePrev" asks for -1, which becomes the last tab.
    setTabIndex((index + challengeSetTabs.length) % challengeSetTabs.length)
    // The new tab may hold fewer sets, so the old index could lie beyond its end.
    select(0)
  }
  // Searched in all sets and not just the shown ones, so the dialog stays open when its set does
  // not belong to the current tab. A kept id gives undefined until the list has loaded, or if its
  // set is gone; the page then works as without a dialog.
  const selected = sets.find(({ id }) => id === selectedId)
  useScreenInput((action) => {
    // A dialog that is open from the start registers its input before this page does, and is then asked after it.
    if (selected) return false
    // The page's own tab actions come first, then the grid, and the sub-page gets what the grid
    // did not handle.
    if (action === 'pagePrev') tabShow(tabIndex - 1)
    else if (action === 'pageNext') tabShow(tabIndex + 1)
    else return actionHandle(action) || handleSubPageInput(action)
    return true
  })

  // Kept stable so that the grid receives a new function only when the sets or the author's rights
  // change.
  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: GridCardSize) => (
      <BigPictureChallengeSetCard
        set={shown[index]!}
        isAuthor={isAuthor}
        isHighlighted={isHighlighted}
        width={width}
        onClick={() => {
          // Moves the highlight to the clicked card too, so that it is there when the dialog
          // closes.
          select(index)
          setSelectedId(shown[index]!.id)
        }}
      />
    ),
    [shown, isAuthor, select, setSelectedId],
  )
  return (
    <>
      <BigPicturePageHeader
        title="Challenges"
        stats={counts[tabIndex] !== undefined ? [{ value: shown.length, label: nounOf(shown.length, 'set') }] : []}
      />
      <ChipRow
        label="Progress"
        chips={challengeSetTabs.map(({ key, label }, at) => ({ id: key, label, count: counts[at] }))}
        selectedIndex={tabIndex}
        onSelect={tabShow}
      />
      <BigPictureListBody
        count={shown.length}
        isLoading={isLoading}
        error={error}
        {...(sets.length === 0
          ? {
              emptyTitle: 'No challenge sets are available yet.',
              emptyText: 'Challenge sets will appear here when they are published.',
            }
          : { emptyTitle: 'No challenge sets match this filter.', emptyText: 'Try another tab with L2 / R2.' })}
      >
        <BigPictureCardGrid
          {...gridProps}
          isFocused={!selected}
          renderCard={renderCard}
          metricsGet={challengeGridMetrics}
        />
      </BigPictureListBody>
      {selected && (
        <BigPictureChallengeSetModal
          set={selected}
          runHref={challengeRunHref(selected, isAuthor, BIG_PICTURE_CHALLENGES_ROUTE)}
          onRunStart={runStart}
          onClose={() => setSelectedId(null)}
        />
      )}
      <ControllerHintBar hideSortFilter l1R1Label="Page" l2R2Label="Filter" />
    </>
  )
}

/** A link to a set opens it once. The address then names the page alone, so that the player comes back to what he left. */
function useLinkedSetOpen(setOpen: (setId: string) => void) {
  const navigate = useNavigate()
  const linkedId = useSearchParams()[0].get('setId')
  useEffect(() => {
    // Replacing the address below removes setId, which runs this effect again; it then stops here.
    if (!linkedId) return
    setOpen(linkedId)
    // With replace, the linked address leaves the history, so going back does not open the set a
    // second time.
    navigate(BIG_PICTURE_CHALLENGES_ROUTE, { replace: true })
  }, [linkedId, setOpen, navigate])
}
