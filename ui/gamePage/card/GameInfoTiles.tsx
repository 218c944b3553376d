import {
  CalendarDays,
  Clock,
  Gamepad2,
  type LucideIcon,
  Music,
  Settings2,
  Star,
  Trophy,
  WandSparkles,
} from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { AchievementListPanel } from '../../achievements/AchievementListPanel'
import { useModal } from '../../kit/ModalProvider'
import { useGameDetails } from '../../state/gameDetails/GameDetailsStore'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { GameAlbumsPanel } from '../albums/GameAlbumsPanel'
import { FlipCard } from './FlipCard'
import { GameHeroBanner } from './GameHeroBanner'
import { GameLastPlayed } from './GameLastPlayed'
import { GamePagePlayButton } from './GamePagePlayButton'

interface InfoTile {
  label: string
  value: ReactNode
  icon: LucideIcon
  /** Opens what the tile speaks of. */
  onPress?: () => void
}

const backFaces = { albums: GameAlbumsPanel, achievements: AchievementListPanel }
type BackFace = keyof typeof backFaces

/** The card from which the game is started, with its facts and what can be done with it. */
export function GameInfoTiles() {
  const { game, albums, cheatCount } = useGameDetails()
  const { retroAchieveMode } = useAppSettings().appSettings
  const { modalOpen } = useModal()
  const [backFace, setBackFace] = useState<BackFace | null>(null)
  const [isTurned, setIsTurned] = useState(false)
  if (!game) return null
  const gameId = game.id
  const backToggle = (face: BackFace) => () => {
    setIsTurned(!isTurned || backFace !== face)
    // The back keeps its content until the card has turned.
    setBackFace(face)
  }
  const tiles: InfoTile[] = [
    { label: 'System', value: game.systemCode || '—', icon: Gamepad2 },
    { label: 'Released', value: game.year ?? '—', icon: CalendarDays },
    { label: 'Rating', value: game.rating ? game.rating.toFixed(1) : 'Not rated', icon: Star },
    { label: 'Last played', value: <GameLastPlayed gameId={game.id} />, icon: Clock },
    { label: 'Soundtrack', value: albums.length, icon: Music, onPress: backToggle('albums') },
    { label: 'Game settings', value: 'Configure', icon: Settings2, onPress: () => modalOpen('gameEdit', { gameId }) },
    {
      label: 'Achievements',
      value: game.hasRetroachievements ? 'View progress' : 'Not linked',
      icon: Trophy,
      // In RetroAchievements mode the page shows the list of achievements beside this card.
      onPress:
        game.hasRetroachievements && !retroAchieveMode
          ? backToggle('achievements')
          : () => modalOpen('gameEdit', { gameId, initialTabId: 'retroachievements' }),
    },
    {
      label: 'Patch / Cheat',
      value: cheatCount,
      icon: WandSparkles,
      onPress: () => modalOpen('gameCheats', { gameId }),
    },
  ]
  const turnBack = () => setIsTurned(false)
  const Back = backFace && backFaces[backFace]
  return (
    <FlipCard
      front={
        <section className="game-card">
          <GameHeroBanner />
          <GamePagePlayButton />
          <div className="game-tiles">
            {tiles.map((tile) => (
              <Tile key={tile.label} {...tile} />
            ))}
          </div>
        </section>
      }
      back={Back && <Back onClose={turnBack} />}
      isTurned={isTurned}
      onTurnBack={turnBack}
      onFrontShown={() => setBackFace(null)}
    />
  )
}

function Tile({ label, value, icon: Icon, onPress }: InfoTile) {
  const content = (
    <>
      <Icon size={16} strokeWidth={1.75} className="game-tile-icon" aria-hidden />
      <span className="min-w-0">
        <span className="game-tile-label">{label}</span>
        <span className="game-tile-value">{value}</span>
      </span>
    </>
  )
  return onPress ? (
    <button type="button" className="game-tile" onClick={onPress}>
      {content}
    </button>
  ) : (
    <div className="game-tile">{content}</div>
  )
}
