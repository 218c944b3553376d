/*
 * Lays out a search field, a status message, the list of candidates and an area for the follow-up
 * action. It is fully controlled: query, results and selection come from the parent, and typing,
 * searching and choosing go back through callbacks.
 */
import type { ReactNode } from 'react'
import { PlainButton, SearchField } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { CandidateButton } from '../match/CandidateButton'

export interface LinkCandidate {
  /**
   * Identifies the candidate in the list and in onSelect, so it must be unique among the
   * candidates. The other fields go on to CandidateButton.
   */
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
  onSearch: () => void
  isSearching: boolean
  /**
   * Blocks the Search button, as do a running search and a query of nothing but spaces.
   */
  disabled?: boolean
  /**
   * An empty list shows emptyText, whether a search has found nothing, is still running or has not
   * begun.
   */
  candidates: LinkCandidate[]
  /**
   * Null, or a key not in the list, leaves every candidate unselected.
   */
  selectedKey: string | null
  onSelect: (key: string) => void
  /** Where there are no candidates. */
  emptyText: string
  /**
   * The label stands in when this is left out.
   */
  placeholder?: string
  /** Above the candidates. */
  message?: string | null
  /** What is done with the chosen one. */
  children?: ReactNode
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
        onSearch={onSearch}
      />
      <PlainButton disabled={!query.trim() || isSearching || disabled} onClick={onSearch}>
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
