/*
 * Shows the library page of challenge sets, with tabs, a text filter, an order and the dialog of
 * the chosen set. The loaded sets pass through a fixed chain: campaign from the address, order,
 * tab, then text. Progress may arrive later than the sets, so the page draws the cards early and
 * holds back the order and the tab counts until they can be right. The open set, the tab and the
 * filters are kept in the screen's memory, which lets a player come back from a stage to the same
 * view.
 */
import './sets.css'
import { X } from 'lucide-react'
import { type RefObject, useEffect, useMemo, useRef } from 'react'
import { FormProvider, useForm, useWatch } from 'react-hook-form'
import { useSearchParams } from 'react-router'
import { focusHolder, isFocusSteered } from '../../input/focusSteering'
import { AlertBox } from '../../kit/AlertBox'
import { ActionButton, FormSelect, FormTextInput } from '../../kit/ComponentKit'
import { CountBadge } from '../../kit/CountBadge'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageCanvas } from '../../kit/PageCanvas'
import { Skeleton } from '../../kit/Skeleton'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { canAuthorChallenges } from '../../state/account/permissions'
import { useChallengeSets } from '../../state/challenges/useChallengeSets'
import { useScreenMemory, useScreenState } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useScrollerPlace } from '../../state/navigation/useScrollerPlace'
import { ChallengeSetCard } from './ChallengeSetCard'
import { ChallengeSetModal } from './ChallengeSetModal'
import {
  type ChallengeSetSort,
  type ChallengeSetTab,
  challengeSetsOfTab,
  challengeSetsSearch,
  challengeSetsSort,
  challengeSetTabCounts,
  challengeSetTabs,
  isProgressComplete,
} from './challengeSetList'
import { challengeRunHref } from './challengeSetProgress'
import { useChallengeRunStart } from './useChallengeRunStart'

/**
 * Also given to `challengeRunHref` as the page a run returns to. Going to it without a query is
 * what clears the campaign filter.
 */
const PAGE = '/library/challenges'

/**
 * `satisfies` ties each value to an order that `challengeSetsSort` knows, so a misspelled one does
 * not compile.
 */
const sortOptions = [
  { value: 'recent', label: 'Recently played' },
  { value: 'stars', label: 'Most stars' },
  { value: 'az', label: 'A–Z' },
] satisfies { value: ChallengeSetSort; label: string }[]

/**
 * The keys are also the names of the form's inputs, which are checked against this type where they
 * are drawn.
 */
interface ChallengeSetFilters {
  challengeSetSearch: string
  challengeSetSort: ChallengeSetSort
}
/**
 * Serves as the start values when nothing is remembered, and fills in any field that the form does
 * not report.
 */
const FILTERS_NONE: ChallengeSetFilters = { challengeSetSearch: '', challengeSetSort: 'recent' }

/** All challenge sets, with the player's stars and the fastest players of each. */
export function ChallengesPage() {
  const { navigate } = useHistoryNavigate()
  const runStart = useChallengeRunStart()
  const [query] = useSearchParams()
  // A slug of only blanks becomes an empty string, which counts as no campaign.
  const groupSlug = query.get('groupSlug')?.trim()
  const { value: setsAll, error, isLoading, retry } = useChallengeSets()
  const { betaFeatures, userType, userName, userId } = useAuth()
  const isAuthor = canAuthorChallenges(betaFeatures, userType)
  // The cards are memoized and compare `viewer` by identity. A new object at each render would
  // draw all of them again with every letter typed into the filter.
  const viewer = useMemo(() => ({ isAuthor, userName, userId }), [isAuthor, userName, userId])
  // A player who comes back from a stage finds the dialog of its set open, with the stage that is next.
  const [selectedId, setSelectedId] = useScreenState<string | null>('set', null)
  const [tab, setTab] = useScreenState<ChallengeSetTab>('tab', 'all')
  const { form, filters } = useFilters()
  const { ref } = useScrollerPlace()
  const cardsRef = useRef<HTMLDivElement>(null)
  useCardFocus(cardsRef, selectedId)

  // These returns must stay below the hooks, which React needs in the same order at each render. A
  // failure takes the whole page only when there are no sets to show; while a retry is running the
  // skeleton is back.
  if (!setsAll) {
    if (error !== undefined && !isLoading) return <LoadFailure className="h-full" title={error} onRetry={retry} />
    return <ChallengeSetsSkeleton />
  }
  if (setsAll.length === 0) return <EmptyState className="h-full" title="No challenge sets are available yet." />

  // An unknown campaign leaves an empty list here, which ends in the message about filters and not
  // in the one above.
  const sets = groupSlug ? setsAll.filter((set) => set.groupSlug === groupSlug) : setsAll
  // Sets are sorted once all progress is there: the cards would otherwise move with each set that arrives.
  const isPartial = !isProgressComplete(sets)
  // Once loading has ended, the sets are sorted even if progress is missing, as after a failure. A
  // set without stages then counts as 0 stars and 0 attempts.
  const sorted = isLoading && isPartial ? sets : challengeSetsSort(sets, filters.challengeSetSort)
  // Both steps only filter, so the order made above is kept.
  const shown = challengeSetsSearch(challengeSetsOfTab(sorted, tab), filters.challengeSetSearch)
  // Counted before tab and text are applied, so the badges do not change while the player types.
  // Except for "All" the counts are undefined until all progress is there, and those tabs then
  // have no badge.
  const counts = challengeSetTabCounts(sets)
  // Looked up in all sets, so the dialog stays open even when the campaign, tab or text hides its
  // card. A remembered id that is no longer among the sets opens nothing.
  const selected = setsAll.find(({ id }) => id === selectedId)
  return (
    <PageCanvas settingsCanvas bleedRight skipCanvasTopPadding forwardRef={ref} className="[scrollbar-width:none]">
      <div className="challenge-page">
        <h1 className="sr-only">Challenges</h1>
        {groupSlug && (
          <p className="challenge-campaign">
            Campaign: <b>{query.get('campaignTitle')?.trim() || groupSlug}</b>
            <button type="button" aria-label="Clear campaign filter" onClick={() => navigate(`${PAGE}/`)}>
              <X size={14} aria-hidden />
            </button>
          </p>
        )}
        <FormProvider {...form}>
          <Tabs
            tabsStripOnly
            isMainAction
            tabSize="compact"
            tabs={challengeSetTabs.map(({ key, label }, at) => ({
              key,
              label,
              badge: counts[at] !== undefined && <CountBadge hasZero count={counts[at]} />,
            }))}
            activeTab={tab}
            onTabChange={setTab}
            tabsTrailing={
              <div className="flex min-w-0 items-center gap-3">
                <FormTextInput
                  name={'challengeSetSearch' satisfies keyof ChallengeSetFilters}
                  placeholder="Filter sets…"
                  wrapperClassName="w-56 min-w-0"
                />
                <FormSelect
                  name={'challengeSetSort' satisfies keyof ChallengeSetFilters}
                  variant="filter"
                  options={sortOptions}
                  className="w-48 shrink-0"
                />
              </div>
            }
          />
        </FormProvider>
        {isPartial && error !== undefined && !isLoading && (
          <AlertBox type="error" title="Your progress could not be loaded." message={error}>
            <ActionButton className="mt-3" onClick={retry}>
              Try again
            </ActionButton>
          </AlertBox>
        )}
        {shown.length === 0 &&
          (isPartial && tab !== 'all' ? (
            isLoading && <Spinner isLate />
          ) : (
            <EmptyState title="No challenge sets match these filters." />
          ))}
        <div ref={cardsRef} className="challenge-sets">
          {shown.map((set) => (
            <ChallengeSetCard key={set.id} set={set} viewer={viewer} onOpen={setSelectedId} />
          ))}
        </div>
      </div>
      {selected && (
        <ChallengeSetModal
          set={selected}
          runHref={challengeRunHref(selected, isAuthor, PAGE)}
          onRunStart={runStart}
          onClose={() => setSelectedId(null)}
        />
      )}
    </PageCanvas>
  )
}

/**
 * A closed dialog gives the focus back to what had it before. Whoever has come back from a stage into the dialog had none
 * before, so with keys or gamepad he goes on at the set's card.
 */
function useCardFocus(cardsRef: RefObject<HTMLElement | null>, setId: string | null) {
  useEffect(() => {
    if (setId === null) return
    // The work is done in the cleanup, which runs when `setId` changes, and so when the dialog
    // closes. It still sees the id of the set that was open, while the new value is already null.
    return () => {
      // Focus that is already held somewhere is left alone, and so is a player who does not steer
      // by focus.
      if (focusHolder() || !isFocusSteered()) return
      const cards = cardsRef.current?.querySelectorAll<HTMLElement>('[data-set-id]') ?? []
      // `dataset.setId` is the `data-set-id` on the button of `ChallengeSetCard`; renaming it
      // there would break this search. A card that the filters hide is not found, and then nothing
      // gets the focus.
      const card = [...cards].find((each) => each.dataset.setId === setId)
      // Asks the browser to show the focus ring although a script sets the focus. The cast is for
      // type definitions that do not know this option.
      card?.focus({ focusVisible: true } as FocusOptions)
    }
  }, [cardsRef, setId])
}

/** The form with the filter text and the order, which the player finds again when he comes back. */
function useFilters() {
  const memory = useScreenMemory()
  // The form reads its defaults when it is created, so what was remembered counts on arrival and
  // later changes come from the inputs alone.
  const form = useForm<ChallengeSetFilters>({ defaultValues: memory.get('filters') ?? FILTERS_NONE })
  // Watching the form draws the page again with each change, which is how the list follows the
  // inputs.
  const filters = { ...FILTERS_NONE, ...useWatch({ control: form.control }) }
  // Has no dependency list, because `filters` is a new object at each render; the latest values
  // are stored after every one.
  useEffect(() => memory.set('filters', filters))
  return { form, filters }
}

/**
 * Fixed numbers that serve as keys, made once outside the component.
 */
const PLACEHOLDERS = Array.from({ length: 24 }, (_, at) => at)

/**
 * Uses the same canvas settings and card classes as the loaded page, so that the layout holds when
 * the sets arrive.
 */
const ChallengeSetsSkeleton = () => (
  <PageCanvas settingsCanvas bleedRight skipCanvasTopPadding>
    <div role="status" aria-busy aria-label="Loading challenges" className="challenge-page">
      <div className="flex justify-between gap-3">
        <Skeleton className="h-control w-96" />
        <Skeleton className="h-control w-104" />
      </div>
      <div className="challenge-sets">
        {PLACEHOLDERS.map((at) => (
          <div key={at} className="challenge-set">
            <Skeleton className="challenge-art rounded-none" />
            <div className="challenge-set-texts gap-2">
              <Skeleton className="h-5 w-3/5" />
              <Skeleton className="h-4 w-2/5" />
              <Skeleton className="h-4 w-1/3" />
            </div>
            <div className="challenge-leaders flex flex-col gap-2">
              <Skeleton className="h-4" />
              <Skeleton className="h-4" />
              <Skeleton className="h-4" />
            </div>
          </div>
        ))}
      </div>
    </div>
  </PageCanvas>
)
