/*
 * Shows the achievement list of the running game, or a notice once a session answer has marked the
 * game as unsupported in the shared status store.
 */
import { TriangleAlert } from 'lucide-react'
import { AchievementListPanel } from '../../achievements/AchievementListPanel'
import { useRaSessionStatusStore } from '../achievements/RaSessionStatusStore'
import { useRunningRaGame } from '../achievements/useRunningRaGame'

/** The running game's achievements, as they fall. */
export function RaProgress() {
  const { raGameId } = useRunningRaGame()
  const status = useRaSessionStatusStore((state) => state.byRaGameId[raGameId])
  if (status === 'unsupported') return <RaNotAvailableNotice />
  // An unknown game has id 0, which is passed on as null so that it is not taken for a real id.
  return <AchievementListPanel embedded raGameIdOverride={raGameId || null} className="side-column-achievements" />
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
