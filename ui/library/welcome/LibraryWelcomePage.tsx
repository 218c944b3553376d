import { useCallback, useEffect, useState } from 'react'
import { apiResultOrThrow } from '../../../common/service/failure'
import { useAuth } from '../../shell/session/AuthenticationProvider'
import { type LibraryGlance, LibraryWelcomeView } from './LibraryWelcomeView'

const COVERS_LIMIT = 60

/** The first screen after signing in: who plays, and what is there to play. */
export function LibraryWelcomePage() {
  const { userName } = useAuth()
  const [library, setLibrary] = useState<LibraryGlance>({ state: 'loading' })

  const libraryLoad = useCallback(() => {
    let isWanted = true
    setLibrary({ state: 'loading' })
    libraryGlance()
      .catch((error: Error): LibraryGlance => ({ state: 'failed', message: error.message }))
      .then((glance) => isWanted && setLibrary(glance))
    return () => {
      isWanted = false
    }
  }, [])
  useEffect(() => libraryLoad(), [libraryLoad])

  return <LibraryWelcomeView userName={userName} library={library} onRetry={libraryLoad} />
}

async function libraryGlance(): Promise<LibraryGlance> {
  const answer = await ipc.apiVantor.userGamesGet({ limit: COVERS_LIMIT, sortBy: 'rating', sortDirection: 'DESC' })
  const { data, total } = apiResultOrThrow(answer, 'The service did not answer.')
  const covers = data.map(
    ({ urlFrontCoverPortrait, game }) => urlFrontCoverPortrait ?? game.urlFrontCoverPortrait ?? game.urlFrontCover,
  )
  return { state: 'loaded', gamesCount: total, covers: covers.filter((url) => url !== null) }
}
