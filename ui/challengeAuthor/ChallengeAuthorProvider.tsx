/*
 * Joins the emulator session, the drafts, the frame steps, the trigger test and the running work
 * into one context value for the sidebar and the dialogs. Capturing, loading, testing and stepping
 * share an order: the game is held through `isGameHeld`, `pauseAwait` waits for the emulator to
 * stop, and only then is its state touched. Changes to a draft go to the service first, and the
 * drafts are read again before success is reported. `isFocusDisabled` decides from the same state
 * which controls can be used.
 */
import { type ReactNode, useState } from 'react'
import { toastError, toastSuccess } from '../kit/AppToasts'
import { blobToBase64 } from '../state/files/bytesToBase64'
import { answerWithin } from '../state/loader/answerWithin'
import { usePlayerSession } from '../webEmulator/panels/usePlayerSession'
import { animationFrameAwait } from '../webEmulator/runtime/animationFrameAwait'
import { AuthorDialogs } from './AuthorDialogs'
import type { AuthorControlId } from './authorFocus'
import { isScoringChanged, scoringFramesOf } from './authorScoring'
import { type AuthorGame, useAuthorDrafts } from './useAuthorDrafts'
import { useAuthorWork } from './useAuthorWork'
import { type AuthorDialog, type ChallengeAuthor, ChallengeAuthorContext } from './useChallengeAuthor'
import { useFrameSteps } from './useFrameSteps'
import { useTriggerTest } from './useTriggerTest'

interface ChallengeAuthorProviderProps extends AuthorGame {
  active: boolean
  children: ReactNode
}

const CAPTURE_LIMIT_MS = 15_000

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

function useAuthoring({ active, ...game }: Omit<ChallengeAuthorProviderProps, 'children'>): ChallengeAuthor {
  const session = usePlayerSession()
  const { emulator, emulatorPaused, launchCore, retroAchievementsHardcore } = session
  const [isFocused, setIsFocused] = useState(false)
  const [isHalted, setIsHalted] = useState(false)
  const [dialog, dialogSet] = useState<AuthorDialog | null>(null)
  // Resets during the render, so that a sidebar that is no longer active does not hold the game.
  // The condition is false after the reset, which ends the renders.
  if (!active && (isFocused || isHalted || dialog)) {
    setIsFocused(false)
    setIsHalted(false)
    dialogSet(null)
  }

  // These two are taken out because the rest of `drafts` is spread into the context value.
  const { draftsReload, startDownload, ...drafts } = useAuthorDrafts(game, active)
  const { rows, selected, times, validTimeLimit, publishValid } = drafts
  const hasStart = Boolean(selected?.urlState)

  const steps = useFrameSteps(session, selected)
  const { testStatus, testStart, testEnd } = useTriggerTest(active ? emulator : null, selected)

  const { work, workDo } = useAuthorWork()
  // If `act` or the reload fails, the success toast is not shown.
  const serviceDo = (successText: string, failureText: string, act: () => Promise<unknown>) =>
    workDo('service', failureText, async () => {
      await act()
      await draftsReload()
      toastSuccess(successText)
    })

  /** Resolves when the player's screen has paused the game, which it does for `isGameHeld`. */
  async function pauseAwait() {
    // The caller must have the game held first, or this goes on for as long as the game runs.
    // Without an emulator it ends at once.
    while (emulator?.getStatus() === 'running') await animationFrameAwait()
  }
  /** Shows the state that was loaded: a paused core draws nothing by itself. */
  async function loadedShow() {
    emulator?.sendCommand('FRAMEADVANCE')
    await animationFrameAwait()
    await animationFrameAwait()
    // The steps counted so far belong to the position before the load.
    steps.stepsForget()
  }
  const gameReturn = () => {
    // Either flag alone keeps the game paused, so both are cleared.
    setIsHalted(false)
    setIsFocused(false)
  }

  const captureConfirm = () => {
    dialogSet(null)
    void workDo('capture', 'Could not capture starting point.', async () => {
      if (!selected || !launchCore) return
      testEnd()
      // Needs no `setIsHalted`: `isGameHeld` is true while the work is `capture`. Afterwards the
      // game goes on, unless it was halted or the sidebar has the focus.
      await pauseAwait()
      const late = 'Timed out while capturing the emulator state.'
      const { state, thumb } = await answerWithin(session.gameStateCapture(), CAPTURE_LIMIT_MS, late)
      // Thrown before the upload, so a draft gets no starting point without a picture.
      if (!thumb) throw new Error('RetroArch did not create a thumbnail for this starting point.')
      await answerWithin(
        ipc.apiChallenges.challengeStatePut(selected.id, {
          stateBase64: await blobToBase64(state),
          thumbnailBase64: await blobToBase64(thumb),
          romHash: game.romHash,
          coreKey: launchCore.key,
          corePackageRevision: launchCore.packageRevision,
          romPatchProfile: null,
          romPatchProfileHash: null,
          patchedRomHash: null,
        }),
      )
      await draftsReload()
      toastSuccess('Challenge starting point captured')
    })
  }

  function isFocusDisabled(id: AuthorControlId): boolean {
    const isBusy = work !== null
    const isGameBusy = isBusy || steps.isStepping || !emulator
    switch (id) {
      case 'challenge':
        // The only control that stays usable during other work.
        return rows.length === 0
      case 'pause':
        return isGameBusy
      case 'cheats':
        // There must be something to switch: paused cheats to resume, or at least one enabled
        // cheat to pause.
        return isBusy || !emulator || (!session.cheatsPaused && session.cheatsEnabledCount === 0)
      case 'load':
        return isGameBusy || !hasStart
      case 'capture':
        return isGameBusy || !launchCore || !selected || dialog === 'replace'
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
        // A published draft can be taken back even when it would no longer pass `publishValid`.
        return isBusy || (selected?.status !== 'PUBLISHED' && !publishValid)
      default:
        // The frame steps and the loading of a save state, which hardcore mode forbids.
        return isGameBusy || retroAchievementsHardcore
    }
  }

  return {
    active,
    isFocused,
    focusSet: (isWanted) => (isWanted ? setIsFocused(true) : gameReturn()),
    isGameHeld: isHalted || work === 'capture',

    ...drafts,
    busy: work !== null,
    capturePending: work === 'capture',
    stateLoadPending: work === 'load',

    testStatus,

    frameOffset: steps.offset,
    frameCommandPending: steps.isStepping,
    lastFrameDirection: steps.last?.direction ?? null,
    lastFrameStepSize: steps.last?.size ?? 0,

    // Goes by the real state of the emulator, not by `isHalted`. A game that is paused only by the
    // sidebar's focus therefore resumes too, and the sidebar loses the focus.
    pauseToggle: () => (emulatorPaused ? gameReturn() : setIsHalted(true)),
    async frameStep(command, count = 1) {
      // Must come before the halt, or a refused step would still pause the game.
      if (retroAchievementsHardcore) return
      setIsHalted(true)
      await pauseAwait()
      await steps.step(command, count)
    },
    loadStartingPoint: () =>
      workDo('load', 'Could not load the attached starting state.', async () => {
        if (!selected) return
        testEnd()
        setIsHalted(true)
        await pauseAwait()
        // A falsy answer is turned into an error, so that it ends like a failed download and shows
        // no success.
        if (!(await session.challengeStateLoad(await startDownload(selected))))
          throw new Error('Could not load the attached starting state.')
        await loadedShow()
        toastSuccess('Challenge starting point loaded and paused')
      }),
    // The state is already in the core when this is called, so it only ends the test, halts the
    // game and draws the state.
    async stateLoadedExternally() {
      testEnd()
      setIsHalted(true)
      await pauseAwait()
      await loadedShow()
    },
    capture() {
      if (!active || isFocusDisabled('capture')) return
      // An existing starting point is replaced only after the question; its dialog then calls
      // `captureConfirm`.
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
      // Times that are not saved yet are saved before publishing, so the challenge goes out with
      // the times on the screen. Wrong times stop the publishing only if they were changed here.
      const isChanged = isScoringChanged(selected, times)
      if (isChanged && !validTimeLimit)
        return void toastError('Fix the scoring times before publishing (Rainbow < 3 stars < 2 stars ≤ limit).')
      await serviceDo('Challenge published', 'Could not publish challenge.', async () => {
        if (isChanged) await answerWithin(ipc.apiChallenges.challengeUpdate(selected.id, scoringFramesOf(times)))
        await answerWithin(ipc.apiChallenges.challengePublish(selected.id))
      })
    },
    unpublish: () =>
      serviceDo('Challenge unpublished', 'Could not unpublish challenge.', async () => {
        if (selected) await answerWithin(ipc.apiChallenges.challengeUnpublish(selected.id))
      }),
    async testChallenge() {
      // The same control ends a running test and resets a finished one.
      if (testStatus !== 'idle') return testEnd()
      await workDo('test', 'Could not test challenge.', async () => {
        if (!selected) return
        setIsHalted(true)
        await pauseAwait()
        await testStart(selected, async () => session.challengeStateLoad(await startDownload(selected)))
        // Lets the game run once the test has started. If the start fails, this is skipped and the
        // game stays halted.
        gameReturn()
      })
    },

    dialog,
    dialogSet,
    isFocusDisabled,
  }
}
