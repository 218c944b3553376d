import { useEffect, useRef } from 'react'
import { gameBannerUrl, userGameBackgroundUrl, userGameCoverUrl } from '../../game/GameAssetSelect'
import { heroBannerPick } from '../../game/heroBannerPick'
import { slidesChoose, slideThumbUrl } from '../../game/media/mediaSlides'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import type { GameRecords } from '../../state/gameDetails/gameRecords'

/** Has the browser load the pictures with which a step to a neighbour begins. */
export function usePicturesAhead(): void {
  const gamesAhead = useGameDetailsStore((state) => state.gamesAhead)
  // The images are referenced here, or the browser may drop them from memory before they are shown.
  const images = useRef<HTMLImageElement[]>([])
  useEffect(() => {
    // During the step itself the list is empty for a moment, and the images are about to be shown.
    if (gamesAhead.length === 0) return
    images.current = gamesAhead.flatMap(picturesOf).map((url) => Object.assign(new Image(), { src: url }))
  }, [gamesAhead])
}

const THUMBS = 4

function picturesOf({ game, userGame }: GameRecords): string[] {
  const shown = userGame ?? { game }
  const banner = heroBannerPick(game, userGame)
  const thumbs = slidesChoose(game.assets ?? [])
    .slice(0, THUMBS)
    .map(slideThumbUrl)
  const scene = userGameBackgroundUrl(shown) || gameBannerUrl(game)
  const urls = [userGameCoverUrl(shown), scene, banner?.picture, banner?.logo, ...thumbs]
  return [...new Set(urls.filter((url): url is string => Boolean(url)))]
}
