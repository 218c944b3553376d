/*
 * Greets a player who has no recently played games and tells him the next step. One request brings
 * both the covers for the backdrop and the number of games in the library. That number, together
 * with the job queue, decides between a waiting sign, the progress of an import, the way to the
 * folder settings and the advice to start a game. When an import job completes, the request is
 * repeated, so the text follows the library without a visit elsewhere.
 */
import { FolderPlus, Gamepad2 } from 'lucide-react'
import { useEffect } from 'react'
import type { Job } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { focusHolder } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'
import { ActionButton } from '../../kit/ComponentKit'
import { PixelBackdrop } from '../../kit/PixelBackdrop'
import { Spinner } from '../../kit/Spinner'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { useJobQueueStore } from '../../state/jobs/JobQueueStore'
import { SCAN_JOBS } from '../../state/jobs/scanJobs'
import { useJobRunning } from '../../state/jobs/useJobRunning'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CoversBackdrop } from './CoversBackdrop'

/**
 * Equal to the number of cells in the backdrop: 60 covers fill it once, and fewer are repeated.
 */
const COVERS_LIMIT = 60

const libraryGlanceLoader = keyedLoaderCreate('[FirstGameSection] The library could not be loaded', async () => {
  const answer = await ipc.apiVantor.userGamesGet({ limit: COVERS_LIMIT, sortBy: 'rating', sortDirection: 'DESC' })
  const { data, total } = serviceContentOrThrow(answer)
  // The first picture that exists is taken: the portrait of the player's own entry, the portrait
  // of the game, then its plain cover. Games without any are dropped below, so three games may
  // give two covers while gamesCount stays 3.
  const covers = data.map(
    ({ urlFrontCoverPortrait, game }) => urlFrontCoverPortrait ?? game.urlFrontCoverPortrait ?? game.urlFrontCover,
  )
  return { gamesCount: total, covers: covers.filter((url) => url !== null) }
})

/** In the place of the games played last, for a player who has played none: the way to his first game. */
export function FirstGameSection() {
  const { userName } = useAuth()
  const { value, isLoading } = useLoaded(libraryGlanceLoader)
  const covers = value?.covers ?? []
  // The selector yields a boolean, so progress within a job does not render this component again.
  const isImporting = useJobQueueStore(({ jobQueueInfo }) => jobQueueInfo.jobs.some(isImportJob))
  // What onJobCompleted returns becomes the cleanup of the effect. The load is forced because a
  // glance is usually held already, and it would be out of date after an import.
  useEffect(
    () =>
      ipc.apiJobQueue.onJobCompleted((job) => {
        // The loader has logged the failure. What is held stays.
        if (isImportJob(job)) libraryGlanceLoader.load(undefined, { force: true }).catch(() => undefined)
      }),
    [],
  )
  // The spinner needs a missing value, so a reload after an import keeps the present text. If the
  // load failed, gamesCount is undefined rather than 0, and the last branch shows. The pixel
  // backdrop waits for the end of loading, so that it does not flash up before the covers.
  return (
    <section className="dashboard-first">
      {covers.length > 0 && <CoversBackdrop covers={covers} />}
      {covers.length === 0 && !isLoading && <PixelBackdrop />}
      <h1 className="font-semibold text-5xl text-bright tracking-tight">
        Welcome{userName && ', '}
        {userName && <span className="theme-gradient bg-clip-text text-transparent">{userName}</span>}
      </h1>
      <div className="mt-4 flex h-24 flex-col items-center text-lg">
        {!value && isLoading ? (
          <Spinner isLate size={24} />
        ) : value?.gamesCount === 0 && isImporting ? (
          <FirstImport />
        ) : value?.gamesCount === 0 ? (
          <FirstFolder />
        ) : (
          <>
            <h2 className="font-semibold text-bright text-xl">Play a game to get started!</h2>
            <p className="mt-2 flex items-center gap-2">
              <Gamepad2 size={20} className="text-accent" aria-hidden />
              Choose a system from the left menu, then launch any game.
            </p>
          </>
        )}
      </div>
    </section>
  )
}

const isImportJob = ({ type }: Job) => SCAN_JOBS.includes(type)

/** Shows the running job, which may be the install of an emulator that the games need. */
function FirstImport() {
  // There may be no running job for a moment. The line below has a fixed height, so the layout
  // holds without a text.
  const job = useJobRunning()
  return (
    <>
      <h2 className="font-semibold text-bright text-xl">Your games are on their way.</h2>
      <p className="mt-2 flex h-7 items-center gap-2">
        <Spinner size={20} className="text-accent" />
        {job?.text}
      </p>
    </>
  )
}

function FirstFolder() {
  const { navigate } = useHistoryNavigate()
  const foldersOpen = () => navigate('/settings/folders/')
  // "Confirm" adds folders at once, without moving the focus to the button first.
  useInputScope((action) => {
    // If an element has the focus, "confirm" is left to it. The answer false tells that the action
    // was not used here.
    const isHandled = action === 'confirm' && !focusHolder()
    if (isHandled) foldersOpen()
    return isHandled
  })
  return (
    <>
      <p>Your library is empty.</p>
      <ActionButton className="mt-5 shrink-0" onClick={foldersOpen}>
        <FolderPlus size={17} aria-hidden /> Add your game folders
      </ActionButton>
    </>
  )
}
