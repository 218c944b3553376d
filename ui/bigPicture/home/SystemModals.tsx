/*
 * Two dialogs that change the stored filters record of a system, one for the order of the games
 * and one for what is shown. Both read the current choice from the store and write the new one
 * back, so they hold no draft: choosing an option applies it at once. The filter dialog is driven
 * by a table of tabs, each of which knows how to list its options, find the chosen one and turn an
 * option's id into a change. Its own state is just the open tab and the place in the list.
 */
import { useState } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import {
  OptionPanel,
  OptionPickerModal,
  optionActiveIndex,
  useOptionSelection,
} from '../../bigPictureKit/OptionPickerModal'
import { TabSwitch } from '../../bigPictureKit/TabSwitch'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'
import { SORT_OPTIONS } from '../../library/system/toolbarFilters'
import { genresLoader } from '../../state/games/genresLoader'
import { type GamesSort, RATING_FILTER_OPTIONS, type SystemFilters } from '../../state/games/SystemFilters'
import { useSystemFilters, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useLoaded } from '../../state/loader/useLoaded'

interface SystemModalProps {
  systemCode: SystemCodeType
  onClose: () => void
}

interface SortByModalProps extends SystemModalProps {
  /**
   * Called after the new order has been stored. The dialog does not call onClose in that case, so
   * closing it is up to this callback.
   */
  onApply: () => void
}

/**
 * Taken from the store once, when the module loads, so that the dialogs need no subscription for
 * it.
 */
const { updateSystemFilters } = useSystemFiltersStore.getState()

/** The order of a system's games, here and in the library. */
export function SortByModal({ systemCode, onClose, onApply }: SortByModalProps) {
  // Without a stored order, the option for the title is marked as the active one.
  const { sortBy } = useSystemFilters(systemCode)
  return (
    <OptionPickerModal
      title="Sort By"
      options={SORT_OPTIONS.map(({ id, label }) => ({ id, label, isActive: id === (sortBy || 'title') }))}
      onClose={onClose}
      onSelect={(id) => {
        updateSystemFilters(systemCode, { sortBy: id as GamesSort })
        onApply()
      }}
    />
  )
}

/**
 * Spreading the string gives one entry per character: "#" and the 26 letters.
 */
const STARTING_LETTERS = [...'#ABCDEFGHIJKLMNOPQRSTUVWXYZ']

/**
 * Option ids are strings in every tab, so a tab whose filter is of another type converts it in
 * both directions.
 */
interface FilterTab {
  label: string
  optionsGet: (genres: readonly { slug: string; name: string }[]) => { id: string; label: string }[]
  /** The chosen option, as its id. */
  chosenGet: (filters: SystemFilters) => string
  changesGet: (id: string) => Partial<SystemFilters>
}

const tabs: FilterTab[] = [
  {
    label: 'Genre',
    // The empty id means no restriction. A missing genre is mapped to the same id by chosenGet,
    // which marks "All Genres" as active.
    optionsGet: (genres) => [
      { id: '', label: 'All Genres' },
      ...genres.map(({ slug, name }) => ({ id: slug, label: name })),
    ],
    chosenGet: ({ genre }) => genre ?? '',
    changesGet: (genre) => ({ genre }),
  },
  {
    label: 'Rating',
    optionsGet: () => RATING_FILTER_OPTIONS.map(({ value, label }) => ({ id: String(value), label })),
    // A missing minimum counts as 0, and it must become a string to match the option ids.
    // changesGet makes it a number again.
    chosenGet: ({ ratingMin }) => String(ratingMin ?? 0),
    changesGet: (id) => ({ ratingMin: Number(id) }),
  },
  {
    label: 'Starting Letter',
    optionsGet: () => [{ id: '', label: 'All' }, ...STARTING_LETTERS.map((letter) => ({ id: letter, label: letter }))],
    chosenGet: ({ startingLetter }) => startingLetter ?? '',
    changesGet: (startingLetter) => ({ startingLetter }),
  },
]

/**
 * One constant array, so that the genres do not change identity at each render while none are
 * loaded.
 */
const NO_GENRES: never[] = []
/**
 * Both the directions and the page keys switch tabs. Any other action yields undefined and goes on
 * to confirm and back.
 */
const TAB_STEPS: Readonly<Record<string, number | undefined>> = {
  moveLeft: -1,
  pagePrev: -1,
  moveRight: 1,
  pageNext: 1,
}

/** Narrows the games of a system, here and in the library. */
export function FilterGamesModal({ systemCode, onClose }: SystemModalProps) {
  const filters = useSystemFilters(systemCode)
  const { value: genres = NO_GENRES } = useLoaded(genresLoader, systemCode)
  const [tabIndex, setTabIndex] = useState(0)
  const tab = tabs[tabIndex]!
  // Takes the tab as a parameter because tabShow needs the options of a tab that is not on screen
  // yet.
  const optionsOf = ({ optionsGet, chosenGet }: FilterTab) =>
    optionsGet(genres).map((option) => ({ ...option, isActive: option.id === chosenGet(filters) }))
  const options = optionsOf(tab)
  const selection = useOptionSelection(options)

  // The new tab index takes effect only at the next render. The selection is therefore worked out
  // from the options of the next tab, not from those on screen; otherwise the old tab's place
  // would carry over into a different list.
  const tabShow = (next: number) => {
    setTabIndex(next)
    selection.select(optionActiveIndex(optionsOf(tabs[next]!)))
  }
  const apply = (id: string) => {
    updateSystemFilters(systemCode, tab.changesGet(id))
    onClose()
  }
  useScreenInput((action) => {
    // The list has the first say. Only what it does not use can switch tabs, apply an option or
    // close the dialog.
    if (selection.actionHandle(action)) return true
    const tabStep = TAB_STEPS[action]
    const option = options[selection.selectedIndex]
    if (tabStep) {
      // Held within the table: from the last tab, index 2, a step of 1 gives 3 and is cut back to
      // 2, so nothing happens and the place in the list is kept.
      const next = Math.max(0, Math.min(tabs.length - 1, tabIndex + tabStep))
      if (next !== tabIndex) tabShow(next)
    } else if (action === 'confirm' && option) apply(option.id)
    else if (action === 'back') onClose()
    // Every action is reported as handled while the dialog is open, even one that did nothing.
    return true
  })
  return (
    <OptionPanel
      title="Filter Games"
      options={options}
      selection={selection}
      onSelect={apply}
      header={
        <div className="mt-4 flex items-center justify-between gap-4">
          <TabSwitch
            label="Filters"
            tabs={tabs.map(({ label }) => ({ id: label, label }))}
            selectedIndex={tabIndex}
            onSelect={tabShow}
          />
          <ActionHint buttons="D-pad" keyboardLabel="← / →" label="Switch category" />
        </div>
      }
      hints={
        <>
          <ActionHint buttons={[GamepadButton.L1, GamepadButton.R1]} keyboardLabel="Q / E" label="Page" />
          <ActionHint buttons={[GamepadButton.L2, GamepadButton.R2]} keyboardLabel="[ / ]" label="Filter tab" />
        </>
      }
    />
  )
}
