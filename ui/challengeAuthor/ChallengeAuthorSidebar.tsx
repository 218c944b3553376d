/*
 * Draws the controls of the challenge author and leads clicks and keys to the same actions.
 * `actionsOf` maps control ids to methods of the author context, and `activate` refuses those that
 * `isFocusDisabled` reports. For keys, a grid of the usable controls is built on each render, and
 * the focused control is worked out from it and from the last chosen id. An effect then moves the
 * real focus of the page to that control. Without a selected draft, `DraftsMissing` takes the
 * place of the controls.
 */
import { countText } from '../../common/countText'
import './author.css'
import { ChevronsUpDown, CircleCheck, CircleDashed, Pause, Play } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { GamepadButton } from '../input/inputConfig'
import { useInputScope } from '../input/useInputScope'
import { ActionHint, useHintDevice } from '../kit/hints/ActionHint'
import { Spinner } from '../kit/Spinner'
import { raBadgeUrl } from '../state/achievements/raProgress'
import { usePlayerSession } from '../webEmulator/panels/usePlayerSession'
import {
  AUTHOR_FRAME_CONTROLS,
  type AuthorControlId,
  authorFocusGrid,
  authorFocusKeep,
  authorFocusMove,
} from './authorFocus'
import { scoringFields } from './authorScoring'
import { type ChallengeAuthor, useChallengeAuthor } from './useChallengeAuthor'
import type { TestStatus } from './useTriggerTest'

/**
 * In the order on the screen. Each `id` is also the control's id for focus and disabling, and
 * `count` is the number of frames that one press requests.
 */
const FRAME_STEPS = [
  { id: 'rewind60', command: 'REWIND', count: 60 },
  { id: 'rewind10', command: 'REWIND', count: 10 },
  { id: 'rewind1', command: 'REWIND', count: 1 },
  { id: 'advance1', command: 'FRAMEADVANCE', count: 1 },
  { id: 'advance10', command: 'FRAMEADVANCE', count: 10 },
  { id: 'advance60', command: 'FRAMEADVANCE', count: 60 },
] as const

/**
 * Shown on the one `test` control, which starts a test when idle and otherwise ends or resets it.
 */
const TEST_TEXTS: Record<TestStatus, { text: string; tone?: string }> = {
  idle: { text: 'Test challenge' },
  testing: { text: 'Stop test · waiting for trigger' },
  success: { text: 'Success trigger fired · reset', tone: 'success' },
  failed: { text: 'Fail trigger fired · reset', tone: 'danger' },
}

/**
 * Built anew on each render, so the entries use the current author value, and `publish` turns into
 * unpublishing as soon as the selected draft is published.
 */
function actionsOf(author: ChallengeAuthor, cheatsPauseToggle: () => unknown): Record<AuthorControlId, () => unknown> {
  const steps = FRAME_STEPS.map(({ id, command, count }) => [id, () => author.frameStep(command, count)])
  const pickers = scoringFields.map(({ id }) => [id, () => author.dialogSet(id)])
  // `Object.fromEntries` gives an untyped object, so the compiler does not report a control id
  // that has no entry here. A new id must be added by hand, or `activate` would call undefined.
  return {
    ...Object.fromEntries([...steps, ...pickers]),
    challenge: () => author.dialogSet('challenge'),
    pause: author.pauseToggle,
    cheats: cheatsPauseToggle,
    loadState: () => author.dialogSet('states'),
    load: author.loadStartingPoint,
    capture: author.capture,
    save: author.saveStage,
    test: author.testChallenge,
    publish: author.selected?.status === 'PUBLISHED' ? author.unpublish : author.publish,
  }
}

/** The column in which an author makes a challenge out of the running game, with the mouse or, once it has the focus, keys. */
export function ChallengeAuthorSidebar() {
  const author = useChallengeAuthor()
  const { cheatsEnabledCount, cheatsPaused, cheatsPausedCount, cheatsPauseToggle, emulatorPaused, ...session } =
    usePlayerSession()
  const { isFocused, selected, isFocusDisabled, frameOffset, lastFrameDirection, lastFrameStepSize } = author
  const { isGamepad } = useHintDevice()
  // The control chosen last by key or pointer. It may have become disabled since, so the focus
  // goes by `focused` below.
  const [current, setCurrent] = useState<AuthorControlId>('challenge')

  // Controls that cannot be used only because of their own work keep the focus.
  const isAtWork = (id: AuthorControlId) =>
    author.frameCommandPending
      ? (AUTHOR_FRAME_CONTROLS as readonly string[]).includes(id)
      : author.busy && id === current
  // During work nearly everything is disabled. When `save` is pressed, only `challenge` would be
  // left in the grid and the focus would have to leave `save`; `isAtWork` keeps it there until the
  // work ends.
  const grid = authorFocusGrid((id) => isFocusDisabled(id) && !isAtWork(id))
  // Derived and not stored, so `current` still holds the author's own choice when a control is
  // disabled for a while.
  const focused = authorFocusKeep(grid, current)

  const actions = actionsOf(author, cheatsPauseToggle)
  const activate = (id: AuthorControlId) => {
    // The buttons are marked with `aria-disabled` only and still receive clicks, so this check is
    // what stops them. It also covers a control that keeps the focus while it works.
    if (!isFocusDisabled(id)) void actions[id]()
  }
  useInputScope((action, _device, isRepeat) => {
    // An open dialog has the keys for itself, and without the focus they belong to the game.
    if (!isFocused || author.dialog) return false
    // Moves are tried first, then `back`, which gives the focus back to the game, then `confirm`.
    // A held confirm key is used up but acts only once, so it cannot start the same action again
    // and again. With no draft selected, `confirm` loads the drafts again if loading them failed.
    const next = authorFocusMove(grid, focused, action)
    if (next) setCurrent(next)
    else if (action === 'back') author.focusSet(false)
    else if (action !== 'confirm') return false
    else if (!isRepeat) selected ? activate(focused) : author.rowsError && author.rowsRetry()
    return true
  })

  const ref = useRef<HTMLElement>(null)
  useEffect(() => {
    // `author.dialog` is a dependency because a dialog takes the page's focus: when it closes, the
    // effect runs again and returns the focus to the control.
    if (!isFocused || author.dialog) return
    // Finds the button by the `data-control` that `control` writes. With no draft selected there
    // is no such button, and nothing happens.
    const control = ref.current?.querySelector<HTMLElement>(`[data-control="${focused}"]`)
    // The browser's own jump is turned off, so that the smooth scroll of the next line can be
    // seen.
    control?.focus({ preventScroll: true })
    control?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }, [isFocused, focused, author.dialog])

  // Makes the button for one id, with its look, state and handlers. Tab skips it because the grid
  // moves the focus. Moving the pointer over it also changes `current`, so mouse and keys go on
  // from the same place.
  const control = (id: AuthorControlId, content: ReactNode, { tone, label }: ControlLook = {}) => (
    <button
      key={id}
      type="button"
      tabIndex={-1}
      data-control={id}
      data-tone={tone}
      data-current={(isFocused && id === focused) || undefined}
      aria-label={label}
      aria-disabled={isFocusDisabled(id) || undefined}
      className="author-control"
      onPointerMove={() => setCurrent(id)}
      onClick={() => activate(id)}
    >
      {content}
    </button>
  )
  const { text: testText, tone: testTone } = TEST_TEXTS[author.testStatus]
  // For loading and capturing, whose controls show a spinner in place of their usual text.
  const waiting = (text: string) => (
    <>
      <Spinner size={14} /> {text}
    </>
  )

  // The position bar grows by 5% of the width for each requested frame and stops at half: an
  // offset of -3 gives 15% on the back side, and 10 frames or more give 50%.
  return (
    <section ref={ref} aria-label="Challenge Author" className="author-sidebar" data-focused={isFocused || undefined}>
      <header className="author-head">
        <h2>Challenge Author</h2>
        <p>
          {isFocused
            ? `Game paused. ${isGamepad ? 'B' : 'Backspace'} returns to the game.`
            : `Press ${isGamepad ? 'L3' : 'L'} to control the sidebar.`}
        </p>
      </header>
      {!selected ? (
        <DraftsMissing {...author} />
      ) : (
        <div className="author-body">
          {control(
            'challenge',
            <>
              {selected.sourceBadgeName && <img src={raBadgeUrl(selected.sourceBadgeName)} alt="" />}
              <span>
                <strong>{selected.title || `RA ${selected.sourceRaAchievementId}`}</strong>
                <span className="author-objective">{selected.objectiveText}</span>
                <small>
                  RA {selected.sourceRaAchievementId} · {selected.status} · change
                </small>
              </span>
              <ChevronsUpDown size={16} aria-hidden />
            </>,
          )}
          <p className="author-start" data-tone={selected.urlState ? 'success' : 'warning'}>
            {selected.urlState ? <CircleCheck size={14} aria-hidden /> : <CircleDashed size={14} aria-hidden />}
            {selected.urlState ? 'Starting state attached' : 'Starting state required'}
          </p>
          {selected.validation?.valid === false && (
            <ul className="author-errors">
              {selected.validation.errors.map((error) => (
                <li key={error}>{error}</li>
              ))}
            </ul>
          )}

          <div className="author-box">
            <h3>
              Starting-point controls
              <span data-paused={emulatorPaused || undefined}>{emulatorPaused ? 'Paused' : 'Running'}</span>
            </h3>
            <div className="author-frames">
              {control('pause', emulatorPaused ? <Play size={15} aria-hidden /> : <Pause size={15} aria-hidden />, {
                label: emulatorPaused ? 'Resume' : 'Pause',
              })}
              {FRAME_STEPS.map(({ id, command, count }) => control(id, `${command === 'REWIND' ? '−' : '+'}${count}`))}
            </div>
            <div className="author-position" data-side={frameOffset < 0 ? 'back' : 'forward'}>
              <span style={{ width: `${Math.min(50, 5 * Math.abs(frameOffset))}%` }} />
            </div>
            <p className="author-position-texts">
              <span>Back</span>
              <strong>
                {frameOffset > 0 && '+'}
                {frameOffset} requested
              </strong>
              <span>Forward</span>
            </p>
            <p className="author-note">
              {lastFrameDirection
                ? `Requested ${countText(lastFrameStepSize, 'frame')} ${lastFrameDirection}`
                : 'Position relative to when you paused'}
            </p>
            {session.retroAchievementsHardcore && (
              <p className="author-note" data-tone="warning">
                Save states, frame stepping and rewind require RetroAchievements hardcore mode to be disabled.
              </p>
            )}
          </div>

          {control(
            'cheats',
            cheatsPaused
              ? `Resume cheats (${cheatsPausedCount})`
              : cheatsEnabledCount > 0
                ? `Pause cheats (${cheatsEnabledCount} on)`
                : 'No cheats on',
            { tone: cheatsPaused ? 'success' : undefined },
          )}
          {control('loadState', 'Load save state…', { tone: 'sky' })}
          {control(
            'load',
            author.stateLoadPending ? waiting('Loading starting point…') : 'Load attached starting point',
          )}
          {control(
            'capture',
            author.capturePending ? waiting('Saving starting point…') : 'Use current frame as starting point',
            { tone: 'amber' },
          )}

          <div className="author-times">
            {scoringFields.map(({ id, label }) =>
              control(
                id,
                <>
                  <small>{label}</small>
                  <strong>{author.times[id]}s</strong>
                </>,
              ),
            )}
          </div>
          {!author.validTimeLimit && (
            <p className="author-note" data-tone="danger">
              Use Rainbow &lt; 3 stars &lt; 2 stars ≤ limit.
            </p>
          )}
          {control('save', 'Save challenge scoring')}
          {control('test', testText, { tone: testTone })}
          {selected.status === 'PUBLISHED'
            ? control('publish', 'Unpublish challenge', { tone: 'amber' })
            : control('publish', 'Publish challenge', { tone: 'emerald' })}
        </div>
      )}
      {isFocused && (
        <footer className="author-hints">
          <ActionHint buttons={[GamepadButton.A]} keyboardLabel="ENTER" label="Select" />
          <ActionHint buttons={[GamepadButton.B]} keyboardLabel="BKSP" label="Game" />
        </footer>
      )}
    </section>
  )
}

/**
 * How a control departs from the plain look; `tone` is passed on as `data-tone` for the styles.
 */
interface ControlLook {
  tone?: string
  /** For a control that shows only an icon. */
  label?: string
}

/**
 * Tells three cases apart, in this order: still loading, loaded without a match, and failed.
 * Loading comes first, so a retry shows the spinner while `rowsLoading` is set.
 */
function DraftsMissing({ rowsLoading, rowsError, rowsRetry }: ChallengeAuthor) {
  if (rowsLoading) return <Spinner isLate className="author-spinner" />
  if (!rowsError) return <p className="author-empty">No imported challenges match this game and ROM hash.</p>
  // The button is for the mouse; with the sidebar focused, the confirm key calls the same
  // `rowsRetry`.
  return (
    <div className="author-empty" role="alert">
      <p>Could not load challenge drafts. {rowsError}</p>
      <button type="button" className="kit-text-button" onClick={rowsRetry}>
        Try again
      </button>
    </div>
  )
}
