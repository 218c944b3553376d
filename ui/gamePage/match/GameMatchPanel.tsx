/*
 * Draws the matching of files to games, either as a dialog with a list of files or embedded for a
 * single one. The state and the actions come from useGameMatch, whose result is handed down whole
 * to the work area and its parts; their buttons call back into it. The status of the current row
 * decides whether the present match, the candidates or both are shown. The owner can ask for the
 * totals through the ref.
 */
import { Check, X } from 'lucide-react'
import { type ReactNode, type Ref, useImperativeHandle } from 'react'
import type { UserFile } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { PlainButton, SearchField } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { CutFileName } from '../../kit/table/cells'
import { CandidateButton } from './CandidateButton'
import { candidateKey } from './matchCandidates'
import { type GameMatchOptions, type MatchCounts, type MatchRow, useGameMatch } from './useGameMatch'
import './match.css'

export interface GameMatchPanelHandle {
  /**
   * A promise, as a save may still be running when the owner asks. Ask before closing the dialog:
   * the ref is emptied when the panel goes.
   */
  countsGet(): Promise<MatchCounts>
}

import { useDialogTitleId } from '../../kit/useDialogTitleId'

interface GameMatchPanelProps extends GameMatchOptions {
  /** Embedded, it works on the first file and has no list of files. */
  variant: 'dialog' | 'embedded'
  /**
   * Called by the Close button of the dialog; the embedded panel has no such button.
   */
  onDialogClose?: () => void
  /** In place of the text above the embedded panel; null for none. */
  intro?: ReactNode
  /**
   * Handed on to FilesMatch, so it stays empty while there are no files. GameMatchHost then
   * reports 0 and 0.
   */
  ref?: Ref<GameMatchPanelHandle>
}

/** Links game files to games of the catalogue by hand. */
export function GameMatchPanel({ files, ...panel }: GameMatchPanelProps) {
  // FilesMatch is thus never rendered without a file, which its use of the first one relies on.
  if (files.length === 0) return null
  // Another list of files starts from the beginning.
  return <FilesMatch key={files.map(({ id }) => id).join('|')} files={files} {...panel} />
}

/**
 * Its key joins the file ids, such as "star|moon": other ids or another order discard all state,
 * while new objects with the same ids keep it. Props not taken out here go to the hook as its
 * options.
 */
function FilesMatch({ variant, onDialogClose, intro, ref, ...options }: GameMatchPanelProps) {
  const titleId = useDialogTitleId()
  const match = useGameMatch(options)
  const { rows, row, rowIndex, isSaving, countsGet } = match
  // Without a dependency list the handle is renewed after each render, so the owner gets the
  // current countsGet and not one from an earlier state.
  useImperativeHandle(ref, () => ({ countsGet }))

  if (variant === 'embedded')
    return (
      <div className="match-embedded">
        {intro === undefined ? <p>{introOf(options.files[0]!)}</p> : intro}
        <MatchWorkArea match={match} />
      </div>
    )
  // Goes by the status of the row, not by the game a file came with, so a file linked beforehand
  // is not counted at first.
  const matchedCount = rows.filter(({ status }) => status === 'matched').length
  return (
    <div className="match-dialog">
      <header className="match-header">
        <h2 id={titleId} className="kit-dialog-title">
          Match Games
        </h2>
        <span className="match-count">
          {matchedCount}/{rows.length} matched
        </span>
        <IconButton label="Close" className="ml-auto" onClick={onDialogClose}>
          <X size={18} aria-hidden />
        </IconButton>
      </header>
      <nav className="match-files" aria-label="Files">
        {rows.map((listed, index) => (
          <FileButton
            key={listed.file.id}
            row={listed}
            isCurrent={listed === row}
            disabled={isSaving && index !== rowIndex}
            onClick={() => match.rowSelect(index)}
          />
        ))}
      </nav>
      <div className="match-dialog-work">
        <MatchWorkArea match={match} />
      </div>
    </div>
  )
}

/**
 * Used only when no intro was given; null leaves the place empty.
 */
const introOf = ({ gameId }: UserFile) =>
  gameId
    ? 'Search the catalog to rematch this file, or unmatch it to send it back to unmatched files.'
    : 'This file is not linked to a game. Search the catalog below to match it—then cover and logo art will load here.'

interface FileButtonProps {
  row: MatchRow
  isCurrent: boolean
  /**
   * Set on the other rows during a save, so the selection cannot leave the file being saved.
   */
  disabled: boolean
  onClick: () => void
}

function FileButton({ row: { file, status }, isCurrent, disabled, onClick }: FileButtonProps) {
  const path = file.path || 'Untitled'
  // Takes the later of the two kinds of slash. In "C:\Games\star.nes" the last one is at 8, so the
  // name starts at 9 and the folder keeps its slash. Without any slash, -1 + 1 gives 0 and the
  // whole path is the name.
  const nameAt = Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1
  return (
    <button
      type="button"
      className="match-file"
      aria-current={isCurrent ? 'true' : undefined}
      disabled={disabled}
      onClick={onClick}
    >
      <span className="match-file-mark" data-status={status}>
        {status === 'matched' && <Check size={14} strokeWidth={3} aria-label="Matched" />}
      </span>
      <span className="min-w-0 flex-1">
        <CutFileName text={path.slice(nameAt)} title={path} className="match-file-name" />
        <span className="match-file-folder block truncate">{path.slice(0, nameAt)}</span>
      </span>
      <span className="match-file-system">{file.systemCode}</span>
    </button>
  )
}

type Match = ReturnType<typeof useGameMatch>

/**
 * A matched row shows its match alone. An unmatched one shows a notice above the candidates, and
 * any other row has the candidates, below its present match if there is one.
 */
function MatchWorkArea({ match }: { match: Match }) {
  const { row, query, setQuery, isSearching, errorText } = match
  if (!row) return <p>Select a file from the list to begin matching.</p>
  return (
    <div className="match-work">
      <div className="flex gap-2">
        <SearchField
          label="Search for a game"
          placeholder="Search for a game..."
          value={query}
          onValueChange={setQuery}
          onSearch={match.searchStart}
        />
        <PlainButton disabled={isSearching} onClick={match.searchReset}>
          Reset
        </PlainButton>
        <PlainButton disabled={isSearching} onClick={match.searchStart}>
          Search
        </PlainButton>
      </div>
      <section className="match-results" aria-label="Match results">
        <h3 className="kit-field-label">Match results</h3>
        {errorText && (
          <p role="alert" className="match-error">
            {errorText}
          </p>
        )}
        {match.isMatched && <CurrentMatch match={match} row={row} />}
        {row.status === 'unmatched' && <p>Unmatched from catalog. Search below to match it again.</p>}
        {row.status !== 'matched' && <Candidates match={match} row={row} />}
      </section>
    </div>
  )
}

/**
 * Unmatching takes two steps: the first press only asks, and Confirm carries it out. Change is
 * offered just for a matched row, since for the others the candidates are already listed below.
 * The title falls back from the row to the file's game, to the file's own title and then to plain
 * words.
 */
function CurrentMatch({ match, row: { file, status, matchedGameTitle } }: { match: Match; row: MatchRow }) {
  const { isSaving, isUnmatchAsked } = match
  return (
    <div className="match-current">
      <p className="min-w-0 flex-1">
        {status === 'matched' ? 'Matched to:' : 'Currently matched to:'}{' '}
        <strong className="text-bright">{matchedGameTitle || file.game?.title || file.title || 'catalog game'}</strong>
      </p>
      {status === 'matched' && !isUnmatchAsked && (
        <PlainButton size="small" disabled={isSaving} onClick={match.change}>
          Change
        </PlainButton>
      )}
      {isUnmatchAsked ? (
        <>
          <PlainButton size="small" className="match-confirm" disabled={isSaving} onClick={match.unmatch}>
            Confirm
          </PlainButton>
          <PlainButton size="small" disabled={isSaving} onClick={() => match.unmatchAsk(false)}>
            Cancel
          </PlainButton>
        </>
      ) : (
        <PlainButton size="small" disabled={isSaving} onClick={() => match.unmatchAsk(true)}>
          Unmatch
        </PlainButton>
      )}
    </div>
  )
}

function Candidates({ match, row }: { match: Match; row: MatchRow }) {
  const { candidates, isSearching, isSaving, queryAsked, errorText } = match
  // The spinner takes the place of the list during a save too, so no second candidate can be
  // pressed meanwhile.
  if (isSearching || isSaving) return <Spinner className="py-10" />
  if (candidates.length === 0) {
    // The message above already explains the empty list; "No matches" would contradict a search
    // that failed.
    if (errorText) return null
    // Names queryAsked and not the text in the field, which changes as one types.
    return <p>{queryAsked ? `No matches for\u00a0${queryAsked}` : 'No filename to search from for this file.'}</p>
  }
  return (
    <ul className="match-candidates">
      {candidates.map((candidate) => {
        // Details may be missing altogether. Each absent one gives an empty entry that
        // CandidateButton leaves out: with only the year 1993, the line reads "(1993)".
        const { matchCatalogLabel, matchCatalog, matchedAlias, year } = candidate.targetData ?? {}
        // Compared with the row's matchedSelectionKey to mark the chosen candidate, so both have
        // to be built in the same way.
        const key = candidateKey(candidate)
        return (
          <li key={key}>
            <CandidateButton
              title={candidate.targetTitle}
              meta={[
                matchCatalogLabel || matchCatalog,
                matchedAlias && `Alias match: ${matchedAlias}`,
                year && `(${year})`,
              ]}
              score={candidate.score}
              isSelected={key === row.matchedSelectionKey}
              onClick={() => match.match(candidate)}
            />
          </li>
        )
      })}
    </ul>
  )
}
