/*
 * Lists the save states of the running game and loads the one that is pressed. SaveStatesPanel
 * holds the list and runs the load through the session, while SaveStatesList draws the strip and
 * steers the focus. If `gameStateLoad` asks for consent, a ConfirmPanel takes the place of the
 * list. A successful load closes the panel; after any other result the list returns.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { focusPress } from '../../input/focusSteering'
import { timeAgo } from '../../kit/format/formatters'
import { Spinner } from '../../kit/Spinner'
import { useCloseOnce } from '../../kit/useCloseOnce'
import { ConfirmPanel } from './ConfirmPanel'
import type { OptionPanelProps } from './OptionPanelProps'
import { PlayerPanel } from './PlayerPanel'
import { CloseHint, PageHint, SelectHint } from './panelHints'
import { itemFocus, itemStep } from './panelItems'
import { SaveStateThumbnail } from './SaveStateThumbnail'
import { stateTitleGet } from './stateTitleGet'
import { usePanelInput } from './usePanelInput'
import { usePlayerSession } from './usePlayerSession'
import { type SaveState, useSaveStates } from './useSaveStates'

interface SaveStatesPanelProps extends Pick<OptionPanelProps, 'onClose'> {
  onLoaded?(): void
}

const PAGE = 5

/** All save states of the running game, from the oldest to the newest. */
export function SaveStatesPanel({ onClose, onLoaded }: SaveStatesPanelProps) {
  const { userFile, gameStateLoad } = usePlayerSession()
  // Held here because SaveStatesList unmounts while a question is shown. `useSaveStates` clears
  // its loaders on unmounting, so inside the list it would have to fetch everything again after a
  // refusal.
  const list = useSaveStates(userFile)
  const [loadingId, setLoadingId] = useState<string | null>(null)
  // `answer` resolves the promise handed to `gameStateLoad`. Both buttons of the question have to
  // call it, or that promise stays pending.
  const [question, setQuestion] = useState<{ reason: string; answer(isWanted: boolean): void } | null>(null)
  const closeIfOpen = useCloseOnce(() => {
    onLoaded?.()
    onClose()
  })
  const stateLoad = async ({ id, entry }: SaveState) => {
    // One load at a time: until `loadingId` is null again, a press on this state or another is
    // dropped.
    if (loadingId !== null) return
    setLoadingId(id)
    const isLoaded = await gameStateLoad(entry, (reason) => new Promise((answer) => setQuestion({ reason, answer })))
    setLoadingId(null)
    // The question is removed here and not on the answer, so it stays on screen while an accepted
    // load goes on. Pressing again meanwhile changes nothing, since a promise settles once.
    setQuestion(null)
    if (isLoaded) closeIfOpen()
  }
  if (question)
    return (
      <ConfirmPanel
        eyebrow="Save States"
        title="Load without a way back?"
        text={`The present moment of the game cannot be kept. ${question.reason} What you have played since your last save state would be lost.`}
        confirmLabel="Load"
        onCancel={() => question.answer(false)}
        onConfirm={() => question.answer(true)}
      />
    )
  return <SaveStatesList {...list} loadingId={loadingId} onLoad={stateLoad} onClose={onClose} />
}

interface SaveStatesListProps extends ReturnType<typeof useSaveStates> {
  loadingId: string | null
  onLoad(state: SaveState): void
  onClose(): void
}

function SaveStatesList({ states, isLoading, error, retry, loadingId, onLoad, onClose }: SaveStatesListProps) {
  const { systemAspectRatio, userFile } = usePlayerSession()
  // Empty when the state merely bears the game's title: "demo " in the game "Demo" gives an empty
  // string, and the caption then leaves it out.
  const titleGet = ({ title }: SaveState) => stateTitleGet(title, userFile?.game?.title ?? userFile?.title)
  const stripRef = useRef<HTMLDivElement>(null)
  const retryRef = useRef<HTMLButtonElement>(null)

  // The newest state that the player did not leave by loading another: pressing "Load" once too often must not undo the
  // loading.
  const newest = isLoading ? undefined : states.findLast(({ kind }) => kind !== 'Before loading')
  // The children of the strip stand in the order of `states`, so the index finds the button. With
  // the kinds Manual, Auto, Before loading, the focus goes to index 1. Without such a state it
  // goes to "Try again", if that is shown. As a layout effect this runs after the one in the child
  // PlayerPanel, and so overrides its focus on the first item.
  const newestFocus = () => {
    const item = newest && (stripRef.current?.children[states.indexOf(newest)] as HTMLElement | undefined)
    itemFocus(item ?? retryRef.current)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: another count is another list.
  useLayoutEffect(newestFocus, [isLoading, states.length])

  // The player pressed "Load" before the list had arrived.
  const [isNewestWanted, setIsNewestWanted] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the press counts once.
  useEffect(() => {
    if (isLoading || !isNewestWanted) return
    // The wish is spent even if the list holds nothing but "Before loading" states, in which case
    // no load starts.
    setIsNewestWanted(false)
    if (newest) onLoad(newest)
  }, [isLoading, isNewestWanted])

  // Stops at the ends: with 8 states and the focus on index 5, a page forward gives 10, which is
  // cut to 7.
  const step = (count: number) => itemStep(stripRef.current, count)
  usePanelInput({
    statesOpen: onClose,
    moveLeft: () => step(-1),
    moveRight: () => step(1),
    moveUp: newestFocus,
    // "Try again" lies outside the strip, so sideways steps do not reach it. From there `itemStep`
    // finds no focused item and counts from -1: one step right leads to the first state, while
    // `moveUp` returns to the newest.
    moveDown: () => itemFocus(retryRef.current),
    tabPrev: () => step(-PAGE),
    tabNext: () => step(PAGE),
    confirm: () => (isLoading ? setIsNewestWanted(true) : focusPress()),
  })
  return (
    <PlayerPanel
      title="Save States"
      text="Resume from an automatic or manual snapshot."
      size="wide"
      onClose={onClose}
      hints={
        <>
          <PageHint />
          <SelectHint label="Load" />
          <CloseHint onClick={onClose} />
        </>
      }
    >
      {isLoading ? (
        <div className="player-empty">
          <Spinner isLate />
        </div>
      ) : (
        <>
          {states.length === 0 && !error && <p className="player-empty">No save states found</p>}
          {states.length > 0 && (
            <div ref={stripRef} className="player-states">
              {states.map((state) => (
                <button
                  key={state.id}
                  type="button"
                  data-item
                  className="player-state"
                  aria-busy={state.id === loadingId || undefined}
                  onClick={() => onLoad(state)}
                >
                  <SaveStateThumbnail userFileState={state} aspectRatio={systemAspectRatio} />
                  {state.id === loadingId && <Spinner className="player-state-spinner" />}
                  <span className="player-state-caption">
                    <span className="truncate">
                      {[titleGet(state), timeAgo(state.createdAt)].filter(Boolean).join(' · ')}
                    </span>
                    <span className="player-badge">{state.kind}</span>
                  </span>
                </button>
              ))}
            </div>
          )}
          {error && (
            <p className="player-note" role="alert">
              {states.length > 0 ? 'Some states are missing here.' : 'The save states could not be loaded.'} {error}{' '}
              <button ref={retryRef} type="button" data-item className="kit-text-button" onClick={retry}>
                Try again
              </button>
            </p>
          )}
        </>
      )}
    </PlayerPanel>
  )
}
