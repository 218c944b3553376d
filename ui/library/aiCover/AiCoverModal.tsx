/*
 * Wraps the drawing panel in a modal and gives it what it needs for one session: a seed, a title
 * and the choice of how the source picture is named to the service. `AiCoverModal` handles opening
 * and closing, and passes the other props on to `AiCoverDialog`. That one reads the game records
 * by `gameId`, but only the heading waits for them: the panel appears as soon as both an asset and
 * a `gameId` are there.
 */
import { useEffect, useState } from 'react'
import type { Game, Id, UserGame } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { GameMetaLine, gameDisplayTitle, userGameDisplayTitle } from '../../game/gameTitles'
import { Modal } from '../../kit/Modal'
import { ModalPanel } from '../../kit/ModalPanel'
import { AiPortraitPanel } from './AiPortraitPanel'
import { isUserPortraitUrl } from './portraitUrls'
import type { AiPortraitOptions, PortraitAsset } from './useAiPortrait'

/** Stands for the cover that a card shows, which may be no asset of the catalogue. */
export const LIBRARY_PORTRAIT_ID = '__user_library_portrait__'

interface AiCoverModalProps extends Omit<AiPortraitOptions, 'asset' | 'gameId' | 'seed'> {
  isOpen: boolean
  onClose: () => void
  asset?: PortraitAsset | null
  gameId?: Id | null
}

/** The dialog in which the player has the service draw a game's cover anew. */
export const AiCoverModal = ({ isOpen, onClose, ...dialog }: AiCoverModalProps) => (
  <Modal isOpen={isOpen} closeModal={onClose} fillWindow lockScroll theme="z-70">
    <AiCoverDialog onClose={onClose} {...dialog} />
  </Modal>
)

/**
 * Gives a whole number from 0 up to below `Number.MAX_SAFE_INTEGER`, so it is held exactly.
 */
const seedNew = () => Math.floor(Math.random() * Number.MAX_SAFE_INTEGER)

function AiCoverDialog({ onClose, asset, gameId, useSourceImageOnly, ...options }: Omit<AiCoverModalProps, 'isOpen'>) {
  // `seedNew` is passed uncalled, so it runs on the first render only; every request of the
  // mounted dialog then carries the same seed.
  const [seed] = useState(seedNew)
  const { game, userGame } = useGameRecords(gameId)
  // Until a record has arrived, or if reading fails, the asset supplies the title; a blank
  // `gameTitle` trims to an empty string and falls through to its `game`.
  const title =
    game || userGame ? userGameDisplayTitle(game, userGame) : asset?.gameTitle?.trim() || gameDisplayTitle(asset?.game)
  // Only the default for `useSourceImageOnly`: a caller's explicit `false` wins over it. When it
  // is true, requests carry the picture's address without a `sourceAssetId`.
  const isLibraryPortrait = asset?.id === LIBRARY_PORTRAIT_ID || isUserPortraitUrl(asset?.url)
  return (
    <ModalPanel label="AI Cover" title={title} meta={<GameMetaLine game={game ?? asset?.game} />} onClose={onClose}>
      {asset && gameId && (
        <AiPortraitPanel
          {...options}
          asset={asset}
          gameId={asset.gameId || gameId}
          seed={seed}
          useSourceImageOnly={useSourceImageOnly ?? isLibraryPortrait}
          onClose={onClose}
        />
      )}
    </ModalPanel>
  )
}

interface GameRecords {
  game?: Game
  userGame?: UserGame
}

/** The game as the service has it, for the dialog's title only. */
function useGameRecords(gameId: Id | null | undefined): GameRecords {
  const [records, setRecords] = useState<GameRecords>({})
  useEffect(() => {
    if (!gameId) return
    let isLeft = false
    // Both reads must succeed: if one rejects, or `serviceContentOrThrow` throws, neither record
    // is stored and the title stays with the asset.
    Promise.all([ipc.apiVantor.gameGet(gameId), ipc.apiVantor.userGameGet(gameId)])
      .then(([game, userGame]) => {
        if (!isLeft) setRecords({ game: serviceContentOrThrow(game), userGame: serviceContentOrThrow(userGame) })
      })
      .catch((error) => console.error('[AiCoverModal] The game could not be read:', error))
    // Runs when `gameId` changes too: the flag keeps a late answer for the previous game out, and
    // the reset keeps its title from standing over the next one.
    return () => {
      isLeft = true
      setRecords({})
    }
  }, [gameId])
  return records
}
