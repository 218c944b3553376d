/*
 * Draws the bar of button hints as three groups: a fixed one on the left, and a centre and a right
 * one that depend on the kind of screen. The props pick one of four layouts, and the layout turns
 * the remaining props into hints. The bar only displays and handles no input, so its labels have
 * to be kept in step with what each screen does with the buttons.
 */
import { Fragment, type ReactNode } from 'react'
import { useLocation } from 'react-router'
import { GamepadButton } from '../input/inputConfig'
import { ActionHint } from '../kit/hints/ActionHint'
import { pathTrimmed } from '../state/bigPicture/BigPictureRoutes'

interface ControllerHintBarProps {
  dashboardMode?: boolean
  /** Shows the hints of the game page; ignored on every other page. */
  gameDetailsMode?: boolean
  collectionMode?: boolean
  showAchievements?: boolean
  showMusic?: boolean
  hideSortFilter?: boolean
  /** In the place of "Sort" and "Filter". */
  showSearch?: boolean
  showReturnHint?: boolean
  /** What A does, where that is not what the screen is for. */
  confirmLabel?: string
  l1R1Label?: string
  /** Without it there is no such hint. */
  l2R2Label?: string
}

const { A, B, X, Y, L1, R1, L2, R2, R3, SELECT, START } = GamepadButton

/**
 * A button hint as data. A layout lists its optional hints too and switches them with `isShown`,
 * which counts as true when left out.
 */
interface Hint {
  buttons: number[]
  /** The key that does the same as the buttons. */
  key: string
  label: string
  variant?: 'select' | 'back'
  isShown?: boolean
}
interface HintGroups {
  /**
   * An array is drawn as hints and anything else as it stands, so ready-made content must not be
   * an array.
   */
  centre: Hint[] | ReactNode
  right: Hint[]
}

const LEFT: Hint[] = [
  { buttons: [START], key: 'M', label: 'Menu' },
  { buttons: [R3], key: 'P', label: 'Music player' },
]
/**
 * An undefined label falls back to "Page", so a caller can pass on an optional prop unchecked.
 */
const page = (label = 'Page'): Hint => ({ buttons: [L1, R1], key: 'Q / E', label })
const shoulders = (label: string): Hint => ({ buttons: [L2, R2], key: '[ / ]', label })

/**
 * Functions, because labels and visibility depend on the props. `satisfies` checks their shape but
 * keeps the exact keys, so a layout name that does not exist fails to compile.
 */
const layouts = {
  dashboard: (): HintGroups => ({
    centre: [{ buttons: [Y], key: 'F', label: 'Search' }],
    right: [
      shoulders('Switch system'),
      page(),
      { buttons: [A], key: 'ENTER', label: 'Select' },
      { buttons: [B], key: 'BKSP', label: 'Back' },
    ],
  }),
  // Achievements and soundtracks stay hidden unless the page asks for them. This is the one layout
  // that reads `confirmLabel`.
  game: ({
    showAchievements = false,
    showMusic = false,
    confirmLabel = 'Play',
  }: ControllerHintBarProps): HintGroups => ({
    centre: [
      { buttons: [X], key: 'X', label: 'Achievements', isShown: showAchievements },
      { buttons: [Y], key: 'F', label: 'Soundtracks', isShown: showMusic },
    ],
    right: [
      shoulders('Next game'),
      page(),
      { buttons: [A], key: 'ENTER', label: confirmLabel, variant: 'select' },
      { buttons: [B], key: 'BKSP', label: 'Back to grid', variant: 'back' },
    ],
  }),
  collection: (): HintGroups => ({
    centre: (
      <span className="text-xs">
        Sorted by <b className="text-bright">release date</b> · oldest first
      </span>
    ),
    right: [
      shoulders('Grid / Timeline'),
      page(),
      { buttons: [A], key: 'ENTER', label: 'Game details', variant: 'select' },
      { buttons: [B], key: 'BKSP', label: 'Back to library', variant: 'back' },
    ],
  }),
  // Search and Filter share the Y button, so `showSearch` hides both Sort and Filter, whatever
  // `hideSortFilter` says. With `hideSortFilter` and an `l2R2Label` of "Systems" alone, the centre
  // is empty and the right group shows Systems, Page, Select and Back. The empty label stands only
  // in a hint that is not shown.
  list: (bar: ControllerHintBarProps): HintGroups => ({
    centre: [
      { buttons: [Y], key: 'F', label: 'Search', isShown: Boolean(bar.showSearch) },
      { buttons: [X], key: 'X', label: 'Sort', isShown: !bar.showSearch && !bar.hideSortFilter },
      { buttons: [Y], key: 'F', label: 'Filter', isShown: !bar.showSearch && !bar.hideSortFilter },
      { buttons: [SELECT], key: 'HOME', label: 'Return', isShown: Boolean(bar.showReturnHint) },
    ],
    right: [
      { ...shoulders(bar.l2R2Label ?? ''), isShown: Boolean(bar.l2R2Label) },
      page(bar.l1R1Label),
      { buttons: [A], key: 'ENTER', label: 'Select', variant: 'select' },
      { buttons: [B], key: 'BKSP', label: 'Back', variant: 'back' },
    ],
  }),
} satisfies Record<string, (bar: ControllerHintBarProps) => HintGroups>

/** Along the lower edge of every screen of the TV mode: which button does what. */
export function ControllerHintBar(bar: ControllerHintBarProps) {
  const isGamePage = pathTrimmed(useLocation().pathname) === '/bigPicture/game'
  // The first match wins: dashboard, game, collection, then list. `gameDetailsMode` away from the
  // game page falls through to the collection or list layout.
  const layout = bar.dashboardMode
    ? 'dashboard'
    : bar.gameDetailsMode && isGamePage
      ? 'game'
      : bar.collectionMode
        ? 'collection'
        : 'list'
  const { centre, right } = layouts[layout](bar)
  return (
    <footer className="bp-hints">
      {[LEFT, centre, right].map((group, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the groups stand at fixed places.
        <div key={at} className="bp-hints-group">
          {Array.isArray(group) ? group.map(hintDraw) : group}
        </div>
      ))}
    </footer>
  )
}

/**
 * The label is the React key, so two hints of one group must not share it, hidden ones included.
 * That also limits what callers may pass as `l1R1Label` or `l2R2Label`: "Select" would clash with
 * the fixed hint.
 */
const hintDraw = ({ buttons, key, label, variant, isShown = true }: Hint) => (
  <Fragment key={label}>
    {isShown && <ActionHint buttons={buttons} keyboardLabel={key} label={label} variant={variant} />}
  </Fragment>
)
