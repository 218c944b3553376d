import { ChevronDown, Play } from 'lucide-react'
import { useRef, useState } from 'react'
import type { UserFile } from '../../../common/records'
import { playFilesGet } from '../../game/playFiles'
import { useTopLayer } from '../../input/useTopLayer'
import { MenuRows } from '../../kit/menu/MenuRows'
import { Spinner } from '../../kit/Spinner'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useGamePlay } from '../../state/play/GamePlayProvider'
import { useFileLaunch } from '../../state/play/useFileLaunch'
import { LauncherMissing } from './LauncherMissing'

/** Starts the game of the page; where the player has several versions and no favourite one, he picks it first. */
export function GamePagePlayButton() {
  const userGame = useGameDetailsStore((state) => state.userGame)
  const { isGamePlaying, gamePlayLabel } = useGamePlay()
  const fileLaunch = useFileLaunch()
  const [isOpen, setIsOpen] = useState(false)
  const ref = useRef<HTMLDivElement>(null)
  useTopLayer([ref], isOpen, () => setIsOpen(false))

  const { files, file } = playFilesGet(userGame)
  const play = (chosen: UserFile) => {
    setIsOpen(false)
    void fileLaunch(chosen, userGame?.gameId)
  }

  const isPlayable = !isGamePlaying && files.length > 0
  const press = () => (file ? play(file) : setIsOpen(!isOpen))
  return (
    <div ref={ref} className="game-play">
      {/* One and the same button in all states, so that it keeps the focus for the next game. */}
      <PlayActionButton
        label={isGamePlaying ? gamePlayLabel : isPlayable ? 'PLAY' : 'No game file found'}
        showPlayIcon={isPlayable}
        isBusy={isGamePlaying}
        menuIsOpen={isPlayable && !file ? isOpen : undefined}
        onClick={isPlayable ? press : undefined}
      />
      {isPlayable && isOpen && (
        <div className="kit-context-menu game-play-menu">
          <MenuRows
            rows={files.map((version) => ({
              id: version.id,
              label: [version.displayTitle, version.folder].filter(Boolean).join(' · '),
              onSelect: () => play(version),
            }))}
          />
        </div>
      )}
      {isPlayable && <LauncherMissing file={file ?? files[0]!} />}
    </div>
  )
}

interface PlayActionButtonProps {
  label: string
  /** Without it the button cannot be pressed and only shows a status. */
  onClick?: () => void
  showPlayIcon?: boolean
  isBusy?: boolean
  /** For a button that opens a choice. */
  menuIsOpen?: boolean
}

export const PlayActionButton = ({
  label,
  onClick,
  showPlayIcon = true,
  isBusy,
  menuIsOpen,
}: PlayActionButtonProps) => (
  <button
    type="button"
    className="play-button"
    data-main-action
    disabled={!onClick}
    data-busy={isBusy || undefined}
    aria-expanded={menuIsOpen}
    // The key that opened the page may still be held.
    onKeyDown={(event) => event.repeat && event.preventDefault()}
    onClick={onClick}
  >
    {showPlayIcon && <Play size={22} className="fill-current" aria-hidden />}
    {isBusy && <Spinner size={20} />}
    {label}
    {menuIsOpen !== undefined && <ChevronDown size={18} className="ml-1 opacity-70" aria-hidden />}
  </button>
)
