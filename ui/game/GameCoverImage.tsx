import type { CSSProperties } from 'react'
import type { Game, UserGame } from '../../common/records'
import { aspectRatioCss } from '../kit/covers/aspectRatioCss'
import { CoverPicture, type PictureSource } from '../kit/covers/CoverPicture'
import { userGameCoverUrl } from './GameAssetSelect'

interface CoverImageSize {
  width?: CSSProperties['width']
  height?: CSSProperties['height']
  /** "aspect-5/7" */
  aspectRatio?: string
}

type CoverFields = 'urlFrontCoverPortrait' | 'urlFrontCover' | 'urlScreenshot' | 'urlTitle' | 'urlLogo'
export type CoveredGame = Partial<Pick<Game, CoverFields | 'title'>> | null | undefined

/** An empty address counts as the catalogue's word that there is no picture. */
export const gameCoverSource = (game: CoveredGame) =>
  game?.urlFrontCoverPortrait ?? game?.urlFrontCover ?? game?.urlScreenshot ?? game?.urlTitle ?? game?.urlLogo

/** The cover of a game of the catalogue. */
export const GameCoverImage = ({ game, ...size }: CoverImageSize & { game: CoveredGame }) => (
  <CoverFrame source={gameCoverSource(game)} title={game?.title} {...size} />
)

/** The cover of a game in the player's library, which may be one that he chose. */
export const UserGameCoverImage = ({
  userGame,
  ...size
}: CoverImageSize & { userGame: UserGame | null | undefined }) => (
  <CoverFrame source={userGameCoverUrl(userGame)} title={userGame?.game?.title} {...size} />
)

function CoverFrame({
  source,
  title,
  width = '100%',
  height = '100%',
  aspectRatio,
}: CoverImageSize & { source: PictureSource; title?: string }) {
  return (
    <span
      className="cover-frame"
      style={{ width, height, aspectRatio: aspectRatio ? aspectRatioCss(aspectRatio) : 'auto' }}
    >
      <CoverPicture source={source} alt={title} />
    </span>
  )
}
