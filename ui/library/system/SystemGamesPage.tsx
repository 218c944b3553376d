import { useEffect } from 'react'
import { Spinner } from '../../kit/Spinner'
import { LibraryGameGrid } from './LibraryGameGrid'
import { PagedUserGamesProvider } from './PagedUserGamesProvider'
import { useSystemFiltersAreLoaded, useSystemFiltersStore } from './SystemFiltersStore'
import { useSystemCode } from './useSystemCode'

/** The player's games of one system. */
export function SystemGamesPage() {
  const systemCode = useSystemCode()
  const areFiltersLoaded = useSystemFiltersAreLoaded(systemCode)
  useEffect(() => {
    if (systemCode) void useSystemFiltersStore.getState().initSystemFilters(systemCode)
  }, [systemCode])

  if (!areFiltersLoaded) return <Spinner isLate className="h-full" />
  return (
    <PagedUserGamesProvider key={systemCode}>
      <LibraryGameGrid />
    </PagedUserGamesProvider>
  )
}
