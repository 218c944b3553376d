import { useCallback, useEffect, useState } from 'react'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { focusHolder } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { type LibraryGlance, LibraryWelcomeView } from './LibraryWelcomeView'

const COVERS_LIMIT = 60

/** The first screen after signing in: who plays, and what is there to play. */
export function LibraryWelcomePage() {
  const { userName } = useAuth()
  const { apiIsOnline } = useAppApiStatus()
  const { navigate } = useHistoryNavigate()
  const [library, setLibrary] = useState<LibraryGlance>({ state: 'loading' })

  const libraryLoad = useCallback(async () => {
    setLibrary({ state: 'loading' })
    try {
      setLibrary(await libraryGlance())
    } catch (error) {
      console.error('[LibraryWelcomePage] The library could not be loaded:', error)
      setLibrary({ state: 'failed' })
    }
  }, [])
  useEffect(() => void libraryLoad(), [libraryLoad])

  // biome-ignore lint/correctness/useExhaustiveDependencies: once when the service is back, not after every failure.
  useEffect(() => {
    if (apiIsOnline && library.state === 'failed') void libraryLoad()
  }, [apiIsOnline])

  const foldersOpen = () => navigate('/settings/folders/')
  // The one thing to do in an empty library needs no way to its button first.
  useInputScope((action) => {
    const isMeant = action === 'confirm' && library.state === 'loaded' && library.gamesCount === 0 && !focusHolder()
    if (isMeant) foldersOpen()
    return isMeant
  })

  return <LibraryWelcomeView userName={userName} library={library} onRetry={libraryLoad} onFoldersOpen={foldersOpen} />
}

async function libraryGlance(): Promise<LibraryGlance> {
  const answer = await ipc.apiVantor.userGamesGet({ limit: COVERS_LIMIT, sortBy: 'rating', sortDirection: 'DESC' })
  const { data, total } = serviceContentOrThrow(answer)
  const covers = data.map(
    ({ urlFrontCoverPortrait, game }) => urlFrontCoverPortrait ?? game.urlFrontCoverPortrait ?? game.urlFrontCover,
  )
  return { state: 'loaded', gamesCount: total, covers: covers.filter((url) => url !== null) }
}
