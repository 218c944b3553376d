import { type ReactNode, useState } from 'react'
import { PlainButton, SearchField } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { CandidateButton } from '../match/CandidateButton'

export interface LinkCandidate {
  key: string
  title: string
  meta: ReactNode[]
  score: number
}

interface LinkSearchProps {
  /** What is searched for, and how. */
  intro?: ReactNode
  label: string
  query: string
  onQueryChange: (query: string) => void
  onSearch: (query: string) => void
  isSearching: boolean
  disabled?: boolean
  candidates: LinkCandidate[]
  selectedKey: string | null
  onSelect: (key: string) => void
  /** Where there are no candidates. */
  emptyText: string
  placeholder?: string
  /** Above the candidates. */
  message?: string | null
  /** Below the candidates: the button that links the chosen one. */
  children?: ReactNode
}

/**
 * What has been found under a text, and which of it the player has chosen. `find` hands over what it finds and tells of
 * its own failures. The answer's `search` goes to a `LinkSearch` as it is.
 */
export function useLinkCandidates<Candidate>(
  keyOf: (candidate: Candidate) => string,
  find: (text: string, onFound: (candidates: Candidate[]) => void) => Promise<void>,
) {
  const [candidates, setCandidates] = useState<Candidate[]>([])
  const [selectedKey, onSelect] = useState<string | null>(null)
  const [isSearching, run] = useBusyAction()
  const onSearch = (query: string) =>
    run(async () => {
      const text = query.trim()
      if (!text) return
      onSelect(null)
      setCandidates([])
      await find(text, setCandidates)
    })
  return {
    candidates,
    selected: candidates.find((candidate) => keyOf(candidate) === selectedKey),
    selectionClear: () => onSelect(null),
    search: { isSearching, selectedKey, onSelect, onSearch },
  }
}

/** Finds the record of a game in another catalogue. */
export const LinkSearch = ({
  intro,
  label,
  query,
  onQueryChange,
  onSearch,
  isSearching,
  disabled = false,
  candidates,
  selectedKey,
  onSelect,
  emptyText,
  placeholder = label,
  message,
  children,
}: LinkSearchProps) => (
  <div className="flex flex-col gap-4">
    {intro && <p>{intro}</p>}
    <div className="flex gap-2">
      <SearchField
        label={label}
        placeholder={placeholder}
        value={query}
        onValueChange={onQueryChange}
        onSearch={() => onSearch(query)}
      />
      <PlainButton disabled={!query.trim() || isSearching || disabled} onClick={() => onSearch(query)}>
        {isSearching && <Spinner size={16} />}
        Search
      </PlainButton>
    </div>
    {message && (
      <p role="status" className="kit-card edit-box">
        {message}
      </p>
    )}
    {candidates.length === 0 ? (
      <p className="text-steel">{emptyText}</p>
    ) : (
      <div className="link-candidates">
        {candidates.map(({ key, ...candidate }) => (
          <CandidateButton key={key} {...candidate} isSelected={key === selectedKey} onClick={() => onSelect(key)} />
        ))}
      </div>
    )}
    {children && <div className="flex justify-end">{children}</div>}
  </div>
)
