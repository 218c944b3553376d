/*
 * Renders the artwork of the running game and, under it, either its achievement list or a notice
 * that the site has none for it. The choice follows the status that a session answer leaves in the
 * shared store under the game's RetroAchievements id. The artwork comes from the game details
 * store and does not depend on that status.
 */
import { TriangleAlert } from 'lucide-react'
import { AchievementListPanel } from '../../achievements/AchievementListPanel'
import { heroBannerPick } from '../../game/heroBannerPick'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useRaSessionStatusStore } from './RaSessionStatusStore'
import { useRunningRaGame } from './useRunningRaGame'

/** The column beside the running game with its achievements below its artwork. Unlocks appear at once. */
export function RaProgressColumn() {
  const { raGameId } = useRunningRaGame()
  // `undefined` until the site has answered. It must lead to the list, or the notice would flash
  // up at each start.
  const status = useRaSessionStatusStore((state) => state.byRaGameId[raGameId])
  return (
    <>
      <GameArt />
      {status === 'unsupported' ? (
        <RaNotAvailableNotice />
      ) : (
        <AchievementListPanel
          embedded
          isPlaying
          raGameIdOverride={raGameId || null}
          className="side-column-achievements"
        />
      )}
    </>
  )
}

function GameArt() {
  const game = useGameDetailsStore((state) => state.game)
  const userGame = useGameDetailsStore((state) => state.userGame)
  // Falsy while the details store holds no game. The header is then left out as a whole.
  const banner = game && heroBannerPick(game, userGame)
  if (!banner) return null
  return (
    <header className="side-column-art">
      <img src={banner.picture} alt="" className="side-column-art-picture" draggable={false} />
      {banner.logo && <img src={banner.logo} alt="" className="side-column-art-logo" draggable={false} />}
    </header>
  )
}

const RaNotAvailableNotice = () => (
  <div className="side-column-notice">
    <TriangleAlert size={20} aria-hidden />
    <div>
      <h2>RetroAchievements not available</h2>
      <p>This game is not supported by RetroAchievements.</p>
    </div>
  </div>
)
