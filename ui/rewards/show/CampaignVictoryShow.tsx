/*
 * Stages a campaign's reward as a show timed by its song. An introduction runs first and starts
 * the song when it is done; from then on each part derives what it shows from the clock's current
 * milliseconds. Because nothing is remembered from earlier moments, jumping backwards undoes a
 * scene just as playing on brings it about. The cards lie in the page, while board, blackout,
 * petals and exit are drawn into the document's body above it. The animations work on the grid's
 * elements through one shared ref.
 */
import './victory.css'
import { ArrowLeft } from 'lucide-react'
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react'
import { createPortal } from 'react-dom'
import { EASE_IN, EASE_OUT, easeBack } from '../../kit/easings'
import { PetalShower } from '../../kit/petals/PetalShower'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { useCampaignRewardsPreview } from '../../state/account/useCampaignRewardsPreview'
import { type SongClock, useSongTime, useVictorySong, type VictorySong } from './useVictorySong'
import { VictoryBoard } from './VictoryBoard'
import { VictoryProgressionCard } from './VictoryProgressionCard'
import { VictorySetCard } from './VictorySetCard'
import { victoryActiveCards, victoryFocusCard } from './victoryCues'
import { cardsGather, cardsScatter, introPlay } from './victoryMotions'
import type { VictoryAchievedSet, VictorySetCardData } from './victorySets'
import { isVictoryHighlightWord, VICTORY_CARD_SEQUENCE, VICTORY_INTRO_WORDS } from './victorySong'

// When something begins and ends, in milliseconds of the song.
const BOARD = { startMs: 110_000, endMs: 125_000 }
/**
 * Fully black from 137 to 145 seconds, then fading for one second.
 */
const BLACKOUT = { startMs: 137_000, fadeMs: 145_000, endMs: 146_000 }
const PETALS_MS = 140_000
/** Before the end, so that the last ones have landed when the song is over. */
const PETALS_LAST_MS = 5000
const SCATTER_MS = 185_000
const PROGRESSION_MS = 194_000

/**
 * The end is excluded: at exactly 125 000 ms the board is gone and the grid is on its way back.
 */
const isBoardTime = (ms: number) => ms >= BOARD.startMs && ms < BOARD.endMs

interface CampaignVictoryShowProps {
  /**
   * They only lend their pictures. Which cards exist, and in what order, is set by the card
   * sequence.
   */
  sets: VictorySetCardData[]
  /**
   * The entries of the board, which is left out if there are none.
   */
  achievedSets: VictoryAchievedSet[]
  onLeave: () => void
}

/** All of it follows the song, forwards and backwards. */
export function CampaignVictoryShow({ sets, achievedSets, onLeave }: CampaignVictoryShowProps) {
  const song = useVictorySong()
  const introRef = useRef<HTMLParagraphElement>(null)
  const gridRef = useRef<HTMLDivElement>(null)
  // The layout effect below runs once and would otherwise keep the start function of the first
  // render.
  const songStart = useEffectEvent(song.start)
  // Before the first frame is drawn, in which the cards would already stand there.
  useLayoutEffect(() => introPlay(introRef.current!, cellsGet(gridRef), () => songStart()), [])
  useCardsScatter(song.clock, gridRef)
  useGridAway(song.clock, gridRef)

  return (
    <div className="victory-page">
      <VictoryGrid song={song} sets={sets} gridRef={gridRef} />
      <p ref={introRef} className="victory-intro">
        {VICTORY_INTRO_WORDS.map((word) => (
          <span key={word} data-word className={isVictoryHighlightWord(word) ? 'victory-intro-accent' : undefined}>
            {word}
          </span>
        ))}
      </p>
      {createPortal(<VictoryLayers song={song} achievedSets={achievedSets} onLeave={onLeave} />, document.body)}
    </div>
  )
}

/**
 * Reads the cells afresh at each call. It may be called only once the grid is mounted, which holds
 * in effects, as React fills refs before it runs them.
 */
const cellsGet = (gridRef: RefObject<HTMLElement | null>) => [...gridRef.current!.children] as HTMLElement[]

interface VictoryGridProps {
  song: VictorySong
  sets: VictorySetCardData[]
  gridRef: RefObject<HTMLDivElement | null>
}

function VictoryGrid({ song: { clock, state }, sets, gridRef }: VictoryGridProps) {
  const isPlaying = usePlaylist((player) => player.isPlaying)
  // The ids are joined into one string because two strings with the same ids are equal, while a
  // new set would differ at every tick. With no card lit the result is a list with one empty
  // entry, which does not matter as long as no card has an empty id.
  const litIds = useSongTime(clock, (ms) => [...victoryActiveCards(ms)].join('\n')).split('\n')
  // While the cards scatter, all of them are bright.
  const isScattered = useSongTime(clock, (ms) => ms >= SCATTER_MS)
  // A paused song leaves all cards bright, as do the time before it starts and the time after it
  // ends.
  const isDimming = state === 'running' && isPlaying && !isScattered
  // Cards and sets are matched by title. A card without a set gets null as its picture.
  const pictures = useMemo(() => new Map(sets.map(({ title, urlThumb }) => [title, urlThumb])), [sets])
  // Undefined while the grid is hidden behind the board or scattering, so that the page does not
  // scroll under these scenes.
  const focusId = useSongTime(clock, (ms) => (isBoardTime(ms) || ms >= SCATTER_MS ? undefined : victoryFocusCard(ms)))
  useEffect(() => {
    if (!focusId) return
    // Works because the grid draws one cell for each entry of the sequence, in the same order. An
    // id that is not found gives -1 and thus no cell, and nothing scrolls.
    const cell = gridRef.current!.children[VICTORY_CARD_SEQUENCE.findIndex(({ id }) => id === focusId)]
    cell?.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
  }, [focusId, gridRef])
  return (
    <div ref={gridRef} className="victory-grid">
      {VICTORY_CARD_SEQUENCE.map(({ id, kind, title }) => (
        <div key={id} data-card-id={id}>
          <VictorySetCard
            title={title}
            urlThumb={pictures.get(title) ?? null}
            highlighted={litIds.includes(id)}
            dimmed={isDimming && !litIds.includes(id)}
            lyricOnly={kind === 'lyric'}
          />
        </div>
      ))}
    </div>
  )
}

function useCardsScatter(clock: SongClock, gridRef: RefObject<HTMLElement | null>) {
  const isScattered = useSongTime(clock, (ms) => ms >= SCATTER_MS)
  // A layout effect, so that the cards are gathered before the browser paints. Gathering comes
  // before scattering, and the cleanup goes the opposite way when the song jumps back before 185
  // seconds or the show is closed.
  useLayoutEffect(() => {
    if (!isScattered) return
    const wallEnd = cardsGather(gridRef.current!)
    const scatterEnd = cardsScatter(cellsGet(gridRef))
    return () => {
      scatterEnd()
      wallEnd()
    }
  }, [isScattered, gridRef])
}

/** The grid makes room for the board, and comes back. */
function useGridAway(clock: SongClock, gridRef: RefObject<HTMLElement | null>) {
  const isAway = useSongTime(clock, isBoardTime)
  useEffect(() => {
    if (!isAway) return
    // Held in a constant because the ref may already be empty when the cleanup runs on unmounting.
    const grid = gridRef.current!
    const shown = { opacity: 1, scale: 1 }
    // Without the forwards fill the grid would reappear after 280 ms, while the board is still
    // there.
    const hiding = grid.animate([shown, { opacity: 0, scale: 0.96 }], {
      duration: 280,
      easing: EASE_IN,
      fill: 'forwards',
    })
    return () => {
      // The filled animation has to be cancelled, or it would hide the grid again once the one
      // that brings it back is over.
      hiding.cancel()
      grid.animate([{ opacity: 0, scale: 0.94 }, shown], { duration: 500, easing: easeBack(1.6) })
    }
  }, [isAway, gridRef])
}

interface VictoryLayersProps {
  song: VictorySong
  achievedSets: VictoryAchievedSet[]
  onLeave: () => void
}

/** What lies over the whole window, from the bottom up. */
function VictoryLayers({ song: { clock, state }, achievedSets, onLeave }: VictoryLayersProps) {
  const canPreview = useCampaignRewardsPreview()
  const audio = usePlaylist((player) => player.audioPlayer)
  const isBoard = useSongTime(clock, isBoardTime)
  // In a song of 203 seconds new petals come from 140 000 to 198 000 ms. The shower stays mounted
  // after that, so that those in the air can land. The condition below is a negated comparison
  // because an unknown duration is NaN: every comparison with it is false, and the negation keeps
  // the petals coming.
  const hasPetals = useSongTime(clock, (ms) => ms >= PETALS_MS)
  // Without a duration the song has not been loaded, and its end is unknown.
  const isPetalTime = useSongTime(clock, (ms) => !(ms >= audio.duration * 1000 - PETALS_LAST_MS))
  const hasProgression = useSongTime(clock, (ms) => ms >= PROGRESSION_MS)
  // Both ends lead to the exit. A song that could not be heard also gets a sentence that says so.
  const isOver = state === 'ended' || state === 'unheard'
  return (
    <div className="victory-layers">
      {state === 'running' && !canPreview && <div className="victory-shield" />}
      {isBoard && achievedSets.length > 0 && <VictoryBoard entries={achievedSets} clock={clock} {...BOARD} />}
      <VictoryBlackout clock={clock} />
      {hasPetals && <PetalShower generating={isPetalTime && !isOver} />}
      {hasProgression && <VictoryProgressionCard clock={clock} startMs={PROGRESSION_MS} />}
      {isOver && <VictoryExit isHigh={canPreview} isUnheard={state === 'unheard'} onLeave={onLeave} />}
    </div>
  )
}

/** Its opacity in hundredths, so that it is drawn again only while it fades. */
function VictoryBlackout({ clock }: { clock: SongClock }) {
  const { startMs, fadeMs, endMs } = BLACKOUT
  // At 145 250 ms a quarter of the fade is over, which gives 0.75. Both sides of the span give 0,
  // and then no element is drawn at all.
  const opacity = useSongTime(clock, (ms) => {
    if (ms < startMs || ms >= endMs) return 0
    return ms < fadeMs ? 1 : Math.round(100 * (1 - (ms - fadeMs) / (endMs - fadeMs))) / 100
  })
  return opacity > 0 ? <div className="victory-blackout" style={{ opacity }} /> : null
}

interface VictoryExitProps {
  /** Above the player bar. */
  isHigh: boolean
  isUnheard: boolean
  onLeave: () => void
}

function VictoryExit({ isHigh, isUnheard, onLeave }: VictoryExitProps) {
  const ref = useRef<HTMLDivElement>(null)
  // Starts before the first paint, so that the button is not seen in its final place for a moment.
  // The animation has no fill, so afterwards the stylesheet alone decides how the exit looks.
  useLayoutEffect(() => {
    const hidden = { opacity: 0, transform: 'translateY(16px)' }
    ref.current!.animate([hidden, { opacity: 1, transform: 'none' }], { duration: 500, easing: EASE_OUT })
  }, [])
  return (
    <div ref={ref} className="victory-exit" data-high={isHigh || undefined}>
      {/* biome-ignore lint/a11y/noAutofocus: nothing else can be done any more. */}
      <button type="button" autoFocus onClick={onLeave}>
        <ArrowLeft size={18} aria-hidden /> Back to rewards
      </button>
      {isUnheard && <p>The song could not be played.</p>}
    </div>
  )
}
