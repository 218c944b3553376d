import type { CSSProperties } from 'react'
import { Outlet } from 'react-router'
import { GameScene } from '../../game/GameScene'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { GameHeadRow } from './GameHeadRow'
import { usePicturesAhead } from './usePicturesAhead'
import './gamesLayout.css'

const WIDTH = 1360
/** While the systems menu is minimised and leaves more room. */
const WIDTH_MENU_MINIMIZED = 1440

/** Around the page of a game: its title and the steps to its neighbours, over the scenery of the game. */
export function GamesLayout() {
  const { systemMenuMinimized } = useLayout()
  const game = useGameDetailsStore((state) => state.game)
  const userGame = useGameDetailsStore((state) => state.userGame)
  usePicturesAhead()
  const width = systemMenuMinimized ? WIDTH_MENU_MINIMIZED : WIDTH
  return (
    <div className="games-layout" style={{ '--games-width': `${width}px` } as CSSProperties}>
      {game && <GameScene userGame={userGame ?? { game }} className="games-layout-scene" />}
      <GameHeadRow />
      <div className="games-layout-scroll">
        <Outlet />
      </div>
    </div>
  )
}
