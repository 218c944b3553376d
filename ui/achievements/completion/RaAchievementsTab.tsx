/*
 * Shows the tracked games as a table or as cards, with a switch between the two. Both views get
 * the same games and the same function for opening one. Missing credentials replace the whole tab,
 * and so does a failure while there are no games; with games on screen the failure stands above
 * them and they stay usable.
 */
import './completion.css'
import { useState } from 'react'
import { AlertBox } from '../../kit/AlertBox'
import { Button, TextButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { Spinner } from '../../kit/Spinner'
import { ScreenLink } from '../../state/navigation/ScreenLink'
import { ViewSwitch, type ViewSwitchMode } from '../ViewSwitch'
import { RaCompletionTable } from './RaCompletionTable'
import { RaTrackedGamesList } from './RaTrackedGamesList'
import { useRaAppGameOpen } from './useRaAppGameOpen'
import { useTrackedGames } from './useTrackedGames'

/** How far the player is in each of his games at RetroAchievements. */
export function RaAchievementsTab() {
  const [view, setView] = useState<ViewSwitchMode>('table')
  // The error is compared with undefined, so even an empty message counts as a failure.
  const { games, hasNoCredentials, isLoading, isLoadingMore, hasMore, error, loadMore, retry } = useTrackedGames()
  const appGameOpen = useRaAppGameOpen()
  // The hooks have to stay above these early returns, because React needs the same hooks in the
  // same order in each render.
  if (hasNoCredentials) return <RaCredentialsPrompt />
  if (error !== undefined && games.length === 0) return <LoadFailure title={error} onRetry={retry} />
  // On the first load the table gives way to a spinner, while the card list draws its own
  // placeholders. After an error the button for more is withheld, and "Try again" is the way on.
  const isTable = view === 'table'
  return (
    <div className="flex h-full min-h-0 flex-col gap-3">
      <ViewSwitch mode={view} onModeChange={setView} />
      {error !== undefined && (
        <AlertBox type="error" message={error}>
          <TextButton onClick={retry}>Try again</TextButton>
        </AlertBox>
      )}
      <div className={isTable ? 'flex min-h-0 flex-1 flex-col' : 'achievement-scroll'}>
        {isTable && isLoading && games.length === 0 && <Spinner isLate className="h-full" />}
        {isTable && !(isLoading && games.length === 0) && <RaCompletionTable games={games} onGameOpen={appGameOpen} />}
        {!isTable && <RaTrackedGamesList games={games} isLoading={isLoading} onGameOpen={appGameOpen} />}
        {hasMore && !isLoading && error === undefined && (
          <Button loading={isLoadingMore} className="mx-auto mt-3 max-w-60 shrink-0" onClick={loadMore}>
            Load more
          </Button>
        )}
      </div>
    </div>
  )
}

const RaCredentialsPrompt = () => (
  <EmptyState
    title="Your RetroAchievements account is not linked."
    text="Add your RetroAchievements username and app password in credentials to load completion data."
    action={<ScreenLink to="/settings/credentials/">Credentials</ScreenLink>}
  />
)
