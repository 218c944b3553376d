import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { focusHolder } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { type LibraryGlance, LibraryWelcomeView } from './LibraryWelcomeView'

const COVERS_LIMIT = 60

/** The first screen after signing in: who plays, and what is there to play. */
export function LibraryWelcomePage() {
  const { userName } = useAuth()
  const { navigate } = useHistoryNavigate()
  const library = useLoaded(libraryGlanceLoader)

  const foldersOpen = () => navigate('/settings/folders/')
  // In an empty library "confirm" adds folders at once, without moving the focus to the button first.
  useInputScope((action) => {
    const isMeant = action === 'confirm' && library.value?.gamesCount === 0 && !focusHolder()
    if (isMeant) foldersOpen()
    return isMeant
  })

  return <LibraryWelcomeView userName={userName} library={library} onFoldersOpen={foldersOpen} />
}

const LOAD_FAILED = '[LibraryWelcomePage] The library could not be loaded'

const libraryGlanceLoader = keyedLoaderCreate(LOAD_FAILED, async (): Promise<LibraryGlance> => {
  const answer = await ipc.apiVantor.userGamesGet({ limit: COVERS_LIMIT, sortBy: 'rating', sortDirection: 'DESC' })
  const { data, total } = serviceContentOrThrow(answer)
  const covers = data.map(
    ({ urlFrontCoverPortrait, game }) => urlFrontCoverPortrait ?? game.urlFrontCoverPortrait ?? game.urlFrontCover,
  )
  return { gamesCount: total, covers: covers.filter((url) => url !== null) }
})
