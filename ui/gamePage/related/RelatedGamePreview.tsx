/*
 * Adds a button to a card that opens a floating panel with the trailer, scenes and details of its
 * game. Hovering, clicking and the top layer hook share one open state. The floating library
 * handles the hover, but the panel's place is worked out here during render, from the row and the
 * pointer, and goes to the stylesheet as a custom property. The content is mounted while the panel
 * is open, so the details are not requested before that; the card's own record fills in until they
 * arrive.
 */
import { FloatingPortal, safePolygon, useFloating, useHover, useInteractions } from '@floating-ui/react'
import { Film } from 'lucide-react'
import { type CSSProperties, useRef, useState } from 'react'
import type { Game } from '../../../common/records'
import { gameCoverUrl } from '../../game/GameAssetSelect'
import { useTopLayer } from '../../input/useTopLayer'
import { IconButton } from '../../kit/buttons/IconButton'
import { aspectRatioCss } from '../../kit/covers/aspectRatioCss'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { useLoaded } from '../../state/loader/useLoaded'
import { cardAspectRatioForSystem } from '../../state/systems/cardLayouts'
import type { PageRef } from './GameRelatedGames'
import { PreviewMedia } from './PreviewMedia'
import { previewScreenshotUrls } from './previewSources'
import { relatedGameDetailsLoader } from './relatedGames'

interface RelatedGamePreviewProps {
  game: Game
  sectionRef: PageRef
  onSelect: () => void
}

const HOVER_MS = 120
const GAP = 20
const EDGE = 16

/** A small button that shows the game's trailer and scenes in a panel above the row. */
export function RelatedGamePreview({ game, sectionRef, onSelect }: RelatedGamePreviewProps) {
  const [isOpen, setIsOpen] = useState(false)
  const buttonRef = useRef<HTMLDivElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  // A ref, so that moving the pointer causes no render; the value is read at the next one, such as
  // the render that opens the panel. Infinity stands for no pointer yet and lets the edge of the
  // row win in Math.min.
  const pointerY = useRef(Number.POSITIVE_INFINITY)
  const { refs, context } = useFloating({ open: isOpen, onOpenChange: setIsOpen })
  // With safePolygon the panel stays open while the mouse travels from the button towards it.
  // Touch is left out by mouseOnly, so there the click on the button opens the panel.
  const hover = useHover(context, { delay: HOVER_MS, handleClose: safePolygon(), mouseOnly: true })
  const { getReferenceProps, getFloatingProps } = useInteractions([hover])
  useTopLayer([buttonRef, panelRef], isOpen, () => setIsOpen(false))

  // Takes whichever lies higher on the screen: a row that starts at 600 and a pointer at 640 give
  // 600.
  const lowerEdge = Math.min(
    sectionRef.current?.getBoundingClientRect().top ?? Number.POSITIVE_INFINITY,
    pointerY.current,
  )
  // When neither position is known, a line at 45% of the window height serves. The panel ends GAP
  // above the reference: 600 in a window 900 high gives 900 - max(600 - 20, 16) = 320px from the
  // bottom. EDGE takes over when the row has scrolled near or past the top, so that the panel's
  // lower edge stays in the window.
  const reference = Number.isFinite(lowerEdge) ? lowerEdge : window.innerHeight * 0.45
  return (
    <div
      ref={(element) => {
        // The element has two users: the local ref serves the top layer hook, and setReference
        // serves the hover logic. The panel below is registered twice in the same way.
        buttonRef.current = element
        refs.setReference(element)
      }}
      className="related-preview-button"
      {...getReferenceProps({
        // Passed through getReferenceProps so that it is merged with the handlers of the hover
        // hook; set separately, one could overwrite the other.
        onPointerMove: ({ clientY }) => {
          pointerY.current = clientY
        },
      })}
    >
      <IconButton
        look="cover"
        label="Preview game media"
        title=""
        isActive={isOpen}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(true)}
      >
        <Film aria-hidden />
      </IconButton>
      {isOpen && (
        <FloatingPortal>
          <div className="related-preview-dimming" />
          <div
            ref={(element) => {
              panelRef.current = element
              refs.setFloating(element)
            }}
            role="dialog"
            aria-label={`${game.title || 'Game'} preview`}
            className="related-preview"
            style={{ '--preview-bottom': `${window.innerHeight - Math.max(reference - GAP, EDGE)}px` } as CSSProperties}
            {...getFloatingProps()}
          >
            <PreviewContent game={game} onSelect={onSelect} />
          </div>
        </FloatingPortal>
      )}
    </div>
  )
}

function PreviewContent({ game: related, onSelect }: { game: Game; onSelect: () => void }) {
  // The infinite age asks for details that were loaded before to be used again, however old they
  // are.
  const { value: details, isLoading } = useLoaded(relatedGameDetailsLoader, related.id, {
    maxAgeMs: Number.POSITIVE_INFINITY,
  })
  // The text and the cover switch to the details as soon as these arrive. The media waits until
  // there are details or the loading has ended, so a trailer does not start from the card's record
  // and then get replaced; after a failed load that record is used.
  const game = details ?? related
  // The first scene goes to the large box and the others to the small ones: four URLs give one and
  // three.
  const screenshots = previewScreenshotUrls(game)
  const cover = game.urlFrontCoverPortrait || game.urlFrontCover || gameCoverUrl(game)
  // The row has one box for each scene beside the large one; without further scenes they stand empty.
  const thumbs = screenshots.length > 1 ? screenshots.slice(1) : ['', ' ', '  ']
  // Each small box uses its URL as its key, so the three empty entries differ in their number of
  // spaces. Trimmed, they are all empty, and no image is drawn for them.
  return (
    <>
      <button
        type="button"
        className="related-preview-open"
        aria-label={`Open ${game.title || 'game'} details`}
        onClick={onSelect}
      />
      <header className="related-preview-header">
        <h3>{game.title || 'Unknown Game'}</h3>
        <span className="recent-card-chip">{game.systemCode}</span>
        {game.year}
      </header>
      <div
        className="related-preview-cover"
        style={{ aspectRatio: aspectRatioCss(cardAspectRatioForSystem(game.systemCode)) }}
      >
        <FallbackPicture url={cover}>No cover</FallbackPicture>
      </div>
      <div className="related-preview-media">
        <div className="related-preview-screen">
          {details || !isLoading ? <PreviewMedia game={game} screenshot={screenshots[0]} /> : null}
        </div>
        <div className="related-preview-thumbs">
          {thumbs.map((url) => (
            <div key={url}>{url.trim() && <img src={url} alt="" draggable={false} />}</div>
          ))}
        </div>
      </div>
    </>
  )
}
