/*
 * Loads the saved filters of a system, then mounts the provider of its games with the grid inside.
 * The job queue drives the rest: while a scan job of this system is queued a notice is shown, and
 * once none is left the games and the genres are fetched again.
 */
import { useEffect, useRef } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import { AlertBox } from '../../kit/AlertBox'
import { Spinner } from '../../kit/Spinner'
import { genresLoader } from '../../state/games/genresLoader'
import { PagedUserGamesProvider, usePagedUserGames } from '../../state/games/PagedUserGamesProvider'
import { useSystemFiltersAreLoaded, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'
import { useJobQueueStore } from '../../state/jobs/JobQueueStore'
import { SCAN_JOBS } from '../../state/jobs/scanJobs'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { LibraryGameGrid } from './LibraryGameGrid'

/** The player's games of one system. */
export function SystemGamesPage() {
  const systemCode = useSystemCode()
  const areFiltersLoaded = useSystemFiltersAreLoaded(systemCode)
  useEffect(() => {
    if (systemCode) void useSystemFiltersStore.getState().initSystemFilters(systemCode)
  }, [systemCode])

  // Holding back the provider until now means that it mounts with the player's own filters in
  // place.
  if (!areFiltersLoaded) return <Spinner isLate className="h-full" />
  // A change of the key makes React discard the whole subtree, so neither the paged games nor the
  // remembered scan state of one system carries over to the next.
  return (
    <PagedUserGamesProvider key={systemCode}>
      <SystemGames systemCode={systemCode} />
    </PagedUserGamesProvider>
  )
}

function SystemGames({ systemCode }: { systemCode: SystemCodeType | '' }) {
  const isScanning = useJobQueueStore(({ jobQueueInfo }) =>
    jobQueueInfo.jobs.some((job) => job.systemCode === systemCode && SCAN_JOBS.includes(job.type)),
  )
  const title = useSystemsStore((state) => state.getSystemByCode(systemCode)?.title ?? systemCode)
  const { refresh } = usePagedUserGames()
  // Starts at the current value, so opening the page with no scan running refreshes nothing; only
  // a step from true to false does.
  const wasScanning = useRef(isScanning)
  useEffect(() => {
    const hasEnded = wasScanning.current && !isScanning
    // Has to come before the early return, or the start of a scan would not be remembered and its
    // end would go unnoticed.
    wasScanning.current = isScanning
    if (!hasEnded) return
    refresh()
    // The loader logs a failure, and the filter keeps the genres that it has.
    if (systemCode) genresLoader.load(systemCode, { force: true }).catch(() => undefined)
  }, [isScanning, refresh, systemCode])

  return (
    <div className="flex h-full flex-col">
      <h1 className="sr-only">{title}</h1>
      {isScanning && (
        <div className="px-6 pt-4">
          <AlertBox
            type="info"
            title={`${systemCode} scan in progress`}
            message="Results will appear automatically when the scan completes."
          />
        </div>
      )}
      <div className="min-h-0 flex-1">
        <LibraryGameGrid suppressEmptyState={isScanning} />
      </div>
    </div>
  )
}
