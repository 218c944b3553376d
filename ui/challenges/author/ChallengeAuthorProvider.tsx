/*
 * Builds one authoring object on top of the player's session and hands it to the children and the
 * dialogs through a context. The selected draft decides the times, the frame count and the trigger
 * test, and all three are tied to the identity of that draft object. Captures, loads, tests and
 * service calls pass through `workDo`, which admits one at a time. Work on the game first asks for
 * a hold, waits in `pauseAwait` until the core no longer runs, and only then captures, loads or
 * steps.
 */
import { type ReactNode, useRef, useState } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import type { ChallengeDraft, Id } from '../../../common/records'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { raBadgeUrl } from '../../state/achievements/raProgress'
import { adminChallengesLoad, challengeDraftsLoader } from '../../state/challenges/ChallengeSetsStore'
import { blobToBase64 } from '../../state/files/bytesToBase64'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useLoaded } from '../../state/loader/useLoaded'
import { usePlayerSession } from '../../webEmulator/panels/usePlayerSession'
import { animationFrameAwait } from '../../webEmulator/runtime/animationFrameAwait'
import { AuthorDialogs } from './AuthorDialogs'
import type { AuthorControlId } from './authorFocus'
import { isScoringChanged, isScoringValid, type ScoringTimes, scoringFramesOf, scoringTimesOf } from './authorScoring'
import { type AuthorDialog, type ChallengeAuthor, ChallengeAuthorContext } from './useChallengeAuthor'
import { useFrameSteps } from './useFrameSteps'
import { useTriggerTest } from './useTriggerTest'

interface ChallengeAuthorProviderProps {
  gameId: Id
  systemCode: SystemCodeType | undefined
  romHash: string
  active: boolean
  children: ReactNode
}

type Work = 'capture' | 'load' | 'test' | 'service'

const CAPTURE_LIMIT_MS = 15_000
/**
 * Shown while there is no draft. The values keep the order that `isScoringValid` demands.
 */
const TIMES_NONE: ScoringTimes = { limit: 10, twoStar: 9, threeStar: 7, rainbow: 5 }

/**
 * What an author does with the running game: he chooses one of the drafts for it, looks for the moment at which the
 * challenge starts, sets its times, tests it and publishes it. `ChallengeAuthorSidebar` shows all of that. The player's
 * screen pauses the game while `isGameHeld` or `isFocused` is set.
 */
export function ChallengeAuthorProvider({ children, ...props }: ChallengeAuthorProviderProps) {
  const author = useAuthoring(props)
  return (
    <ChallengeAuthorContext value={author}>
      {children}
      {author.active && author.dialog && <AuthorDialogs dialog={author.dialog} />}
    </ChallengeAuthorContext>
  )
}

function useAuthoring({
  gameId,
  systemCode,
  romHash,
  active,
}: Omit<ChallengeAuthorProviderProps, 'children'>): ChallengeAuthor {
  const session = usePlayerSession()
  const { emulator, emulatorPaused, launchCore, retroAchievementsHardcore } = session
  const [isFocused, setIsFocused] = useState(false)
  const [isHalted, setIsHalted] = useState(false)
  const [dialog, dialogSet] = useState<AuthorDialog | null>(null)
  // Resets during rendering, so the children never see a hold or dialog left over from an active
  // sidebar. The condition is false after the reset, which keeps this from rendering endlessly.
  if (!active && (isFocused || isHalted || dialog)) {
    setIsFocused(false)
    setIsHalted(false)
    dialogSet(null)
  }

  const query = { gameId, systemCode, romHash: romHash.toLowerCase(), status: undefined }
  // A null query while inactive means that no drafts are asked for.
  const { value: rows = [], isLoading, error, retry } = useLoaded(challengeDraftsLoader, active ? query : null)
  const [selectedId, setSelectedId] = useState<Id>('')
  // An id that is not in the list falls back to the first draft, and an empty list gives null.
  const selected = rows.find(({ id }) => id === selectedId) ?? rows[0] ?? null

  // Changed times belong to the draft as it was loaded.
  const [edited, setEdited] = useState<{ draft: ChallengeDraft; times: ScoringTimes } | null>(null)
  // Edits are compared by object, not by id: once a reload brings a new object for the same draft,
  // they are dropped and the stored times show again.
  const times = edited && edited.draft === selected ? edited.times : selected ? scoringTimesOf(selected) : TIMES_NONE
  const validTimeLimit = isScoringValid(times)
  const hasStart = Boolean(selected?.urlState)
  // The verdict of the service wins, also when it is false. The local check counts only where
  // there is no verdict.
  const publishValid = selected?.validation?.valid ?? (hasStart && Boolean(selected?.successTrigger) && validTimeLimit)

  const steps = useFrameSteps(session, selected)
  // Passing null while inactive makes the hook clean up its runtime when the sidebar closes.
  const { testStatus, testStart, testEnd } = useTriggerTest(active ? emulator : null, selected)

  const [work, setWork] = useState<Work | null>(null)
  // A ref, because `work` changes only with the next render and two calls before that would both
  // find it null.
  const isWorking = useRef(false)
  /** One thing at a time. What fails is told, and all others return whether it worked. */
  async function workDo(kind: Work, failureText: string, act: () => Promise<void>): Promise<void> {
    // A second request is dropped, not queued.
    if (isWorking.current) return
    isWorking.current = true
    setWork(kind)
    try {
      await act()
    } catch (error) {
      console.error(`[ChallengeAuthor] ${failureText}`, error)
      toastError(ipcErrorMessage(error, failureText))
    } finally {
      isWorking.current = false
      setWork(null)
    }
  }
  // Handles its own failure, so a reload that fails after a successful write does not report the
  // write as failed.
  const draftsReload = () =>
    adminChallengesLoad(query, { force: true }).catch((error) => {
      toastError(ipcErrorMessage(error, 'Could not load challenge drafts.'))
    })
  const serviceDo = (successText: string, failureText: string, act: () => Promise<unknown>) =>
    workDo('service', failureText, async () => {
      await act()
      // The reload comes before the success message, so the work stays pending until the list has
      // been asked for again.
      await draftsReload()
      toastSuccess(successText)
    })

  /** Resolves when the player's screen has paused the game, which it does for `isGameHeld`. */
  async function pauseAwait() {
    // The hold must be requested first, by `setIsHalted(true)` or by work of the kind 'capture'.
    // Otherwise this waits for as long as the game runs. Without an emulator it returns at once.
    while (emulator?.getStatus() === 'running') await animationFrameAwait()
  }
  /** Shows the state that was loaded: a paused core draws nothing by itself. */
  async function loadedShow() {
    emulator?.sendCommand('FRAMEADVANCE')
    await animationFrameAwait()
    await animationFrameAwait()
    // Steps counted before the load say nothing about the new position, so the offset starts again
    // at 0.
    steps.stepsForget()
  }
  // Both flags must go, since either one alone keeps the game paused.
  const gameReturn = () => {
    setIsHalted(false)
    setIsFocused(false)
  }

  const captureConfirm = () => {
    dialogSet(null)
    // The kind 'capture' holds the game by itself through `isGameHeld`. `isHalted` stays
    // untouched, so afterwards the game is paused or not as it was before.
    void workDo('capture', 'Could not capture starting point.', async () => {
      if (!selected || !launchCore) return
      testEnd()
      await pauseAwait()
      const late = 'Timed out while capturing the emulator state.'
      const { state, thumb } = await answerWithin(session.gameStateCapture(), CAPTURE_LIMIT_MS, late)
      // Thrown before anything is sent, so the draft keeps the starting point it had.
      if (!thumb) throw new Error('RetroArch did not create a thumbnail for this starting point.')
      await answerWithin(
        ipc.apiChallenges.challengeStatePut(selected.id, {
          stateBase64: await blobToBase64(state),
          thumbnailBase64: await blobToBase64(thumb),
          romHash,
          coreKey: launchCore.key,
          corePackageRevision: launchCore.packageRevision,
          romPatchProfile: null,
          romPatchProfileHash: null,
          patchedRomHash: null,
        }),
      )
      // `hasStart` and the address of the state come from the draft, so they follow the new
      // capture only after this.
      await draftsReload()
      toastSuccess('Challenge starting point captured')
    })
  }

  function isFocusDisabled(id: AuthorControlId): boolean {
    const isBusy = work !== null
    // Stricter than `isBusy`: steps under way and a missing emulator also block whatever needs the
    // game to itself.
    const isStill = isBusy || steps.isStepping || !emulator
    switch (id) {
      case 'challenge':
        return rows.length === 0
      case 'pause':
        return isStill
      case 'cheats':
        // Usable when cheats are paused, so that they can be resumed, or when at least one is
        // enabled.
        return isBusy || !emulator || (!session.cheatsPaused && session.cheatsEnabledCount === 0)
      case 'load':
        return isStill || !hasStart
      case 'capture':
        // Blocked while the question about replacing is open, so `capture` cannot ask it twice.
        return isStill || !launchCore || !selected || dialog === 'replace'
      case 'limit':
      case 'twoStar':
      case 'threeStar':
      case 'rainbow':
        return isBusy
      case 'save':
        return isBusy || !validTimeLimit
      case 'test':
        return isBusy || !hasStart || !emulator
      case 'publish':
        // A published draft stays available here whatever its times, because validity matters only
        // for publishing and not for taking it back.
        return isBusy || (selected?.status !== 'PUBLISHED' && !publishValid)
      default:
        // The remaining controls are the frame steps and the loading of a save state, which
        // hardcore mode rules out.
        return isStill || retroAchievementsHardcore
    }
  }

  return {
    active,
    isFocused,
    // Giving up the focus also ends a pause that the author had set.
    focusSet: (isWanted) => (isWanted ? setIsFocused(true) : gameReturn()),
    isGameHeld: isHalted || work === 'capture',

    rows,
    rowsLoading: isLoading,
    rowsError: error,
    rowsRetry: retry,
    selected,
    setSelectedId,
    challengePickerOptions: rows.map((row) => ({
      id: row.id,
      label: [row.title, `RA ${row.sourceRaAchievementId}`, row.status].filter(Boolean).join(' · '),
      description: row.objectiveText || undefined,
      badgeImageUrl: row.sourceBadgeName ? raBadgeUrl(row.sourceBadgeName) : undefined,
      isActive: row === selected,
    })),

    busy: work !== null,
    capturePending: work === 'capture',
    stateLoadPending: work === 'load',

    times,
    // The change is laid over the times now shown, so earlier edits and defaults are kept along
    // with it.
    timeSet: (field, seconds) => selected && setEdited({ draft: selected, times: { ...times, [field]: seconds } }),
    validTimeLimit,
    publishValid,
    testStatus,

    frameOffset: steps.offset,
    frameCommandPending: steps.isStepping,
    lastFrameDirection: steps.last?.direction ?? null,
    lastFrameStepSize: steps.last?.size ?? 0,

    // Asks the emulator's state and not `isHalted`, so a game paused by the focus alone is resumed
    // as well.
    pauseToggle: () => (emulatorPaused ? gameReturn() : setIsHalted(true)),
    async frameStep(command, count = 1) {
      if (retroAchievementsHardcore) return
      // The order matters: `steps.step` sends commands only while the status is 'paused', so
      // without hold and wait it would end at once with no frame moved.
      setIsHalted(true)
      await pauseAwait()
      await steps.step(command, count)
    },
    loadStartingPoint: () =>
      workDo('load', 'Could not load the attached starting state.', async () => {
        if (!selected?.urlState) return
        // A running test would otherwise go on judging a game that has jumped to another moment.
        testEnd()
        setIsHalted(true)
        await pauseAwait()
        if (!(await session.challengeStateLoad(selected.urlState)))
          throw new Error('Could not load the attached starting state.')
        await loadedShow()
        toastSuccess('Challenge starting point loaded and paused')
      }),
    async stateLoadedExternally() {
      testEnd()
      setIsHalted(true)
      await pauseAwait()
      await loadedShow()
    },
    capture() {
      if (!active || isFocusDisabled('capture')) return
      // Only a draft that already has a starting point needs the question; the first capture goes
      // ahead directly.
      if (hasStart) dialogSet('replace')
      else captureConfirm()
    },
    captureConfirm,
    saveStage: () =>
      serviceDo('Challenge scoring saved', 'Could not save stage settings.', async () => {
        if (selected) await answerWithin(ipc.apiChallenges.challengeUpdate(selected.id, scoringFramesOf(times)))
      }),
    async publish() {
      if (!selected) return
      // Also true when star times are merely defaults, so publishing stores them even if the
      // author changed nothing.
      const isChanged = isScoringChanged(selected, times)
      if (isChanged && !validTimeLimit)
        return void toastError('Fix the scoring times before publishing (Rainbow < 3 stars < 2 stars ≤ limit).')
      await serviceDo('Challenge published', 'Could not publish challenge.', async () => {
        // The times are saved before the draft is published. If saving fails, the error ends the
        // work and `challengePublish` is not called.
        if (isChanged) await answerWithin(ipc.apiChallenges.challengeUpdate(selected.id, scoringFramesOf(times)))
        await answerWithin(ipc.apiChallenges.challengePublish(selected.id))
      })
    },
    unpublish: () =>
      serviceDo('Challenge unpublished', 'Could not unpublish challenge.', async () => {
        if (selected) await answerWithin(ipc.apiChallenges.challengeUnpublish(selected.id))
      }),
    async testChallenge() {
      // A finished result is cleared by this call too, so a new test after success or failure
      // takes a second one.
      if (testStatus !== 'idle') return testEnd()
      await workDo('test', 'Could not test challenge.', async () => {
        if (!selected?.urlState) return
        const { urlState } = selected
        setIsHalted(true)
        await pauseAwait()
        await testStart(selected, () => session.challengeStateLoad(urlState))
        // Reached only when the test has started. After an error the game stays held at the point
        // it had reached.
        gameReturn()
      })
    },

    dialog,
    dialogSet,
    isFocusDisabled,
  }
}
