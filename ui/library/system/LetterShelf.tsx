/*
 * Offers a row of buttons that narrow a list by the first letter of its titles. The chosen letter
 * has one of two homes: the parent, if it passes a callback, or else the stored filters of the
 * current system. Both ways end in the same view, which keeps no state.
 */
import { useSystemFilters, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'

interface LetterShelfProps {
  startingLetter?: string
  /** Hears "#", a capital letter, or an empty text for all titles. Without it the shelf filters the system in the address. */
  onStartingLetterChange?: (letter: string) => void
}

/**
 * These 28 entries fill one row of the grid below, which has a wider column for "All" and 27 equal
 * ones. A change in their number has to be made there too.
 */
const ENTRIES = ['All', '#', ...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

/** Narrows a list to the titles that begin with one letter. */
export function LetterShelf({ startingLetter = '', onStartingLetterChange }: LetterShelfProps) {
  return onStartingLetterChange ? (
    <LetterShelfView letter={startingLetter} onChoose={onStartingLetterChange} />
  ) : (
    <SystemLetterShelf />
  )
}

/**
 * Separate because hooks must not be called conditionally: the system and its filters are read
 * only when no callback is given.
 */
function SystemLetterShelf() {
  const systemCode = useSystemCode()
  const { startingLetter } = useSystemFilters(systemCode)
  // Goes back to the first page, since a page number of the longer list may not exist in the
  // narrowed one.
  const onChoose = (letter: string) =>
    useSystemFiltersStore.getState().updateSystemFilters(systemCode, { page: 1, startingLetter: letter })
  return <LetterShelfView letter={startingLetter} onChoose={onChoose} />
}

function LetterShelfView({ letter, onChoose }: { letter: string; onChoose: (letter: string) => void }) {
  return (
    <fieldset
      aria-label="Starting letter"
      className="grid min-w-0 flex-1 grid-cols-[minmax(max-content,1fr)_repeat(27,minmax(0,1fr))]"
    >
      {ENTRIES.map((entry) => {
        // "All" is a label only. It is passed on as an empty text, and so it is also the entry
        // marked while no letter is chosen.
        const value = entry === 'All' ? '' : entry
        const isChosen = value === letter
        return (
          <button
            key={entry}
            type="button"
            aria-pressed={isChosen}
            className={`relative h-8 rounded-sm text-center font-semibold text-xs transition-colors after:absolute after:inset-x-1 after:bottom-0.5 after:h-0.5 after:rounded-full focus-visible:-outline-offset-2 ${isChosen ? 'text-accent after:bg-accent' : 'text-steel hover:text-bright'}`}
            onClick={() => onChoose(value)}
          >
            {entry}
          </button>
        )
      })}
    </fieldset>
  )
}
