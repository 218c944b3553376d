import { type ReactNode, useState } from 'react'
import { useSearchParams } from 'react-router'
import type { UserFile, UserGame } from '../../../common/records'
import { OptionPickerModal } from '../../bigPictureKit/OptionPickerModal'
import { playFilesGet } from '../../game/playFiles'
import {
  bigPictureGameHref,
  dashboardSectionHref,
  indexFromQuery,
  isDashboardSectionId,
  webEmulatorPlayHref,
} from '../../state/bigPicture/BigPictureRoutes'
import { useGamePlay } from '../../state/play/GamePlayProvider'
import { useFileLaunch } from '../../state/play/useFileLaunch'

interface GamePlayPress {
  hasFiles: boolean
  isGamePlaying: boolean
  /** Starts the game; where the player has several versions and no favourite one, he picks it first. */
  press(): void
  /** The choice between the versions, while it is open. */
  picker: ReactNode
}

/** Starts the game of the page, and leads back to where the page was opened from. */
export function useGamePlayPress(userGame: UserGame | null): GamePlayPress {
  const [query] = useSearchParams()
  const { isGamePlaying } = useGamePlay()
  const fileLaunch = useFileLaunch()
  const [isPickerOpen, setIsPickerOpen] = useState(false)
  const { files, file } = playFilesGet(userGame)

  const play = (file: UserFile) => {
    const { gameId = '', systemCode } = userGame ?? {}
    // The game's own system: the page may have gone on to a game of another one.
    const code = systemCode ?? query.get('code')
    const gi = query.get('gi')
    const section = query.get('ds')
    const returnHref =
      query.get('from') === 'dashboard' && isDashboardSectionId(section)
        ? dashboardSectionHref(section, indexFromQuery(query.get('dsi')))
        : code && gameId && bigPictureGameHref({ id: gameId, code, gi })
    void fileLaunch(file, gameId, {
      isDirect: true,
      playHref: webEmulatorPlayHref({ gameId, userFileId: file.id, code, gi, returnHref }),
    })
  }
  const press = () => {
    if (files.length === 0 || isGamePlaying) return
    if (file) play(file)
    else setIsPickerOpen(true)
  }
  const picker = isPickerOpen && (
    <OptionPickerModal
      title="Select Version"
      options={files.map(({ id, displayTitle, folder }) => ({ id, label: displayTitle, description: folder }))}
      onClose={() => setIsPickerOpen(false)}
      onSelect={(id) => {
        setIsPickerOpen(false)
        play(files.find((file) => file.id === id)!)
      }}
    />
  )
  return { hasFiles: files.length > 0, isGamePlaying, press, picker }
}
