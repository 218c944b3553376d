/*
 * Holds the movements of the show that are played on the elements directly, outside React's
 * drawing: the opening sentence, the gathering of the cards to a wall, their flying off and the
 * shake of a single card. The first three return a function that undoes or ends them, which the
 * caller has to keep and call. The shake returns its animation instead. Gathering and shaking use
 * the translate, scale and rotate properties, which combine with the transform used by the other
 * two.
 */
import { shuffled } from '../../../common/lists/shuffled'
import { EASE_IN, EASE_OUT, easeBack } from '../../kit/easings'
import { type Motions, motionsCreate } from '../../kit/motions'
import { VICTORY_INTRO_HOLD_SECONDS } from './victorySong'

const EASE_IN_STEEP = 'cubic-bezier(0.5, 0, 0.75, 0)'
const EASE_OUT_STEEP = 'cubic-bezier(0.25, 1, 0.5, 1)'

// In seconds.
const WORD_STEP = 0.13
const WORD_IN = 0.55
const WORD_LEAVE_STEP = 0.04
const WORD_OUT = 0.3
const BLOCK_OUT = 0.2
const CARDS_SPREAD = 0.85

/** The sentence comes word by word and goes; then the song begins, and the cards come up. Returns what ends it at once. */
export function introPlay(block: HTMLElement, cards: HTMLElement[], onSongStart: () => void): () => void {
  const motions = motionsCreate()
  const words = [...block.querySelectorAll<HTMLElement>('[data-word]')]
  // All words leave after the last one has come in and the hold is over. With five words the last
  // starts at 4 * 0.13 = 0.52 s and stands at 1.07 s, so the first leaves at 1.07 s plus the hold.
  const leaveAt = WORD_STEP * (words.length - 1) + WORD_IN + VICTORY_INTRO_HOLD_SECONDS
  for (const [at, word] of words.entries()) {
    const entry = [
      { opacity: 0, transform: 'translateY(22px)' },
      { opacity: 1, transform: 'none' },
    ]
    const exit = [
      { opacity: 1, transform: 'none' },
      { opacity: 0, transform: 'translateY(-12px)' },
    ]
    motions.play(word, entry, { seconds: WORD_IN, delaySeconds: WORD_STEP * at, easing: EASE_OUT_STEEP })
    motions.play(word, exit, {
      seconds: WORD_OUT,
      delaySeconds: leaveAt + WORD_LEAVE_STEP * at,
      easing: EASE_IN,
      fill: 'forwards',
    })
  }
  const wordsGoneAt = leaveAt + WORD_LEAVE_STEP * (words.length - 1) + WORD_OUT
  // The block begins to fade 0.15 s before the last word is gone and needs 0.2 s, so the song
  // starts 0.05 s after that word.
  const blockOutAt = wordsGoneAt - 0.15
  motions.play(block, [{ opacity: 1 }, { opacity: 0 }], {
    seconds: BLOCK_OUT,
    delaySeconds: blockOutAt,
    easing: EASE_IN,
    fill: 'forwards',
  })
  const songAt = blockOutAt + BLOCK_OUT
  motions.after(songAt, onSongStart)
  // The first card starts 0.05 s before the song, the last 0.85 s after the first. The filling
  // backwards keeps the waiting cards hidden, and the lower limit of 1 avoids 0 / 0 with a single
  // card.
  for (const [at, card] of cards.entries()) {
    const hidden = { opacity: 0, transform: 'translateY(18px) scale(0.96)' }
    motions.play(card, [hidden, { opacity: 1, transform: 'none' }], {
      seconds: 0.35,
      delaySeconds: songAt - 0.05 + (CARDS_SPREAD * at) / Math.max(1, cards.length - 1),
      easing: easeBack(1.7),
      fill: 'backwards',
    })
  }
  return motions.clear
}

/** The cards gather to a wall that fits into the window, so that all of them are seen flying off. Returns the way back. */
export function cardsGather(grid: HTMLElement): () => void {
  const cards = [...grid.children].flatMap((cell) => cell.firstElementChild ?? [])
  // Has to be measured before data-wall changes the layout; afterwards the old places are lost.
  const boxes = cards.map((card) => card.getBoundingClientRect())
  grid.toggleAttribute('data-wall', true)
  const moves = cards.map((card, at) => {
    const [from, to] = [boxes[at]!, card.getBoundingClientRect()]
    const x = from.left + from.width / 2 - to.left - to.width / 2
    const y = from.top + from.height / 2 - to.top - to.height / 2
    // Puts the card back over its old place, from where it glides to the new one. A card 200 px
    // wide with its centre at 500, now 100 px wide at 300, starts at 200 px and scale 2. Two
    // widths of 0 give NaN, which becomes 1.
    const start = { translate: `${x}px ${y}px`, scale: String(from.width / to.width || 1) }
    return card.animate([start, { translate: '0 0', scale: '1' }], { duration: 900, easing: EASE_OUT_STEEP })
  })
  return () => {
    for (const move of moves) move.cancel()
    grid.toggleAttribute('data-wall', false)
  }
}

const SCATTER_SECONDS = 9
const ORIGINS = ['top', 'center', 'bottom'].flatMap((y) => ['left', 'center', 'right'].map((x) => `${x} ${y}`))

/** The cards fly off in any order and direction. Returns what brings them back. */
export function cardsScatter(cards: HTMLElement[]): () => void {
  const motions: Motions = motionsCreate()
  // Evenly spread starts dealt out at random: with 39 cards one leaves about every 0.24 s, the
  // last at 9 s.
  const delays = shuffled(cards.map((_, at) => (SCATTER_SECONDS * at) / Math.max(1, cards.length - 1)))
  for (const [at, card] of cards.entries()) {
    const angle = Math.random() * 2 * Math.PI
    const distance = 140 + 220 * Math.random()
    const [x, y] = [distance * Math.cos(angle), distance * Math.sin(angle)]
    const turn = (Math.random() - 0.5) * 140
    card.style.transformOrigin = ORIGINS[Math.floor(Math.random() * ORIGINS.length)]!
    const gone = {
      opacity: 0,
      transform: `translate(${x}px, ${y}px) rotate(${turn}deg) scale(${0.12 + 0.28 * Math.random()})`,
    }
    motions.play(card, [{ opacity: 1, transform: 'none' }, gone], {
      seconds: 0.55 + 0.45 * Math.random(),
      delaySeconds: delays[at]!,
      easing: EASE_IN_STEEP,
      fill: 'forwards',
    })
  }
  return () => {
    motions.clear()
    // The origin is an inline style and no part of the motions, so it is reset by hand.
    for (const card of cards) card.style.transformOrigin = ''
  }
}

/** A lit card trembles once. */
export function cardShake(card: HTMLElement): Animation {
  const poses = [
    [0, 0, 0],
    [-5, 3, -1.5],
    [6, -4, 1.8],
    [-4, 2, -1],
    [3, -2, 0.8],
    [0, 0, 0],
  ] as const
  // The poses are 45 ms apart up to 180 ms, and the last 60 ms bring the card to rest. The first
  // and last pose are zero, so it ends where it stood.
  return card.animate(
    poses.map(([x, y, turn], at) => ({
      translate: `${x}px ${y}px`,
      rotate: `${turn}deg`,
      offset: at === poses.length - 1 ? 1 : (0.045 * at) / 0.24,
      easing: at === poses.length - 2 ? EASE_OUT : 'ease-in-out',
    })),
    240,
  )
}
