import { useCallback, useEffect, useRef, useState } from 'react'
import type { GameMatch, UserFileChanges } from '../../../common/channel'
import type { Id, UserFile } from '../../../common/records'
import {
  isAnswerLost,
  isServiceFailure,
  SERVICE_FAILURE_FALLBACK,
  type ServiceAnswer,
  type ServiceFailure,
  serviceAnswerOrThrow,
} from '../../../common/serviceAnswer'
import { UNMATCHED_USER_FILE_PATCH } from '../../game/userGameFiles'
import { answerWithin } from '../../state/loader/answerWithin'
import { uiLogAdd } from '../../state/log/uiLog'
import { candidateKey, candidatesShown, fileSearchQuery, isGenericPcQuery, matchChanges } from './matchCandidates'

export interface MatchRow {
  file: UserFile
  status: 'pending' | 'matched' | 'unmatched'
  matchedGameTitle?: string
  /** The key of the candidate that the player chose. */
  matchedSelectionKey?: string
}

export interface GameMatchOptions {
  files: UserFile[]
  /** Both get the file as the service has it now. */
  onFileMatched?: (file: UserFile) => void
  onFileUnmatched?: (file: UserFile) => void
}

export interface MatchCounts {
  matched: number
  /** Files that the player took from their game and did not match again. */
  unmatched: number
}

const hasMatch = ({ file, status }: MatchRow) => status === 'matched' || Boolean(file.gameId)

/** Returns the file as it is now. Where the answer to the change was lost, the file tells whether it was made. */
async function fileChange(file: UserFile, changes: UserFileChanges): Promise<UserFile> {
  const request: Promise<ServiceAnswer<UserFile>> = ipc.apiVantor.userFileUpdate(file.id, changes)
  const answer = await answerWithin(request).catch((error): ServiceFailure => {
    console.error('[GameMatchPanel] No answer to the change of a file:', error)
    return SERVICE_FAILURE_FALLBACK
  })
  if (isAnswerLost(answer)) {
    const now = await answerWithin(ipc.apiVantor.userFileGet(file.id))
    if (!isServiceFailure(now) && now.gameId !== file.gameId) return now
  }
  return serviceAnswerOrThrow(answer)
}

/** Finds the game of each file by hand. The state is that of one list of files. */
export function useGameMatch({ files, onFileMatched, onFileUnmatched }: GameMatchOptions) {
  const [rows, setRows] = useState<MatchRow[]>(() => files.map((file) => ({ file, status: 'pending' })))
  const [rowIndex, setRowIndex] = useState(0)
  const [isSaving, setIsSaving] = useState(false)
  const [saveError, setSaveError] = useState<string | null>(null)
  const [isUnmatchAsked, setIsUnmatchAsked] = useState(false)
  const row = rows[rowIndex]
  const search = useMatchSearch(row?.file)

  // The dialog may close while a change is under way, and its opener is told the counts after that.
  const latestRows = useRef(rows)
  const saving = useRef<Promise<void> | null>(null)

  const rowChange = (fileId: Id, changes: Partial<MatchRow>) => {
    latestRows.current = latestRows.current.map((row) => (row.file.id === fileId ? { ...row, ...changes } : row))
    setRows(latestRows.current)
  }

  /** One change at a time. `failure` is shown when it throws. */
  const save = (failure: string, change: () => Promise<void>) => {
    if (saving.current) return
    setIsSaving(true)
    const run = async () => {
      try {
        await change()
        setIsUnmatchAsked(false)
      } catch (error) {
        console.error(`[GameMatchPanel] ${failure}:`, error)
        setSaveError(failure)
      }
      saving.current = null
      setIsSaving(false)
    }
    saving.current = run()
  }

  const match = (candidate: GameMatch) => {
    if (!row) return
    save('Failed to save match', async () => {
      const { file } = row
      const answer = await fileChange(file, matchChanges(candidate))
      if (!answer?.gameId) return setSaveError('Match saved but game id was not returned')
      serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.userGameEnsure(answer.gameId, file.systemCode)))
      setSaveError(null)
      rowChange(file.id, {
        file: { ...file, ...answer, game: file.game },
        status: 'matched',
        matchedGameTitle: candidate.targetTitle,
        matchedSelectionKey: candidateKey(candidate),
      })
      onFileMatched?.(answer)
    })
  }

  const unmatch = () => {
    if (!row || !hasMatch(row)) return
    setSaveError(null)
    save('Failed to unmatch from catalog', async () => {
      const { file } = row
      const answer = await fileChange(file, UNMATCHED_USER_FILE_PATCH)
      rowChange(file.id, {
        file: { ...file, ...answer, gameId: null },
        status: 'unmatched',
        matchedGameTitle: undefined,
        matchedSelectionKey: undefined,
      })
      onFileUnmatched?.(answer)
    })
  }

  return {
    rows,
    row,
    rowIndex,
    ...search,
    errorText: saveError ?? search.searchError,
    isSaving,
    isUnmatchAsked,
    isMatched: row !== undefined && hasMatch(row),
    searchStart: () => {
      setSaveError(null)
      void search.searchStart()
    },
    searchReset: () => {
      setSaveError(null)
      search.searchReset()
    },
    rowSelect: (index: number) => {
      setRowIndex(index)
      setSaveError(null)
      setIsUnmatchAsked(false)
    },
    match,
    unmatch,
    unmatchAsk: setIsUnmatchAsked,
    /** Shows the candidates again; the match holds until another one is chosen. */
    change: () => {
      if (row) rowChange(row.file.id, { status: 'pending' })
      setIsUnmatchAsked(false)
    },
    /** Waits for a change that is under way. */
    countsGet: async (): Promise<MatchCounts> => {
      await saving.current
      const count = (status: MatchRow['status']) => latestRows.current.filter((row) => row.status === status).length
      return { matched: count('matched'), unmatched: count('unmatched') }
    },
  }
}

/** The text that the player searches with and what it finds, which begin anew with every other file. */
function useMatchSearch(file: UserFile | undefined) {
  const [query, setQuery] = useState('')
  /** What the shown candidates were searched with. */
  const [queryAsked, setQueryAsked] = useState('')
  const [candidates, setCandidates] = useState<GameMatch[]>([])
  const [isSearching, setIsSearching] = useState(false)
  const [searchError, setSearchError] = useState<string | null>(null)
  const searchCount = useRef(0)
  const latestFile = useRef(file)
  latestFile.current = file

  const search = useCallback(async (text: string) => {
    const count = ++searchCount.current
    setSearchError(null)
    setQueryAsked(text.trim())
    if (!text.trim() || !latestFile.current) {
      setCandidates([])
      setIsSearching(false)
      return
    }
    // An earlier search may answer later, with other games than the player asks for now.
    const isLatest = () => count === searchCount.current
    const { systemCode } = latestFile.current
    const startedAt = performance.now()
    const lineCreate = (what: string, found = '') =>
      `[GameMatchPanel] ${what} requestId=${Date.now()}-${count} system=${systemCode} query="${text}" ` +
      `queryLen=${text.trim().length} genericPcQuery=${isGenericPcQuery(systemCode, text)}${found} ` +
      `elapsedMs=${Math.round(performance.now() - startedAt)}`
    setIsSearching(true)
    try {
      const answer = await answerWithin(ipc.apiVantor.matchesFindGamesByQuery(systemCode, text))
      const found = answer.results?.[0]?.matches ?? []
      uiLogAdd('combined', lineCreate('search', ` candidates=${found.length}`))
      if (isLatest()) setCandidates(candidatesShown(found))
    } catch (error) {
      console.error(lineCreate('search failed'), error)
      if (isLatest()) {
        setCandidates([])
        setSearchError('Failed to search for matches')
      }
    }
    if (isLatest()) setIsSearching(false)
  }, [])

  const searchReset = useCallback(() => {
    const text = latestFile.current ? fileSearchQuery(latestFile.current) : ''
    setQuery(text)
    void search(text)
  }, [search])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another file is another search.
  useEffect(() => {
    searchReset()
    return () => {
      searchCount.current++
    }
  }, [file?.id, searchReset])

  return {
    query,
    setQuery,
    queryAsked,
    candidates,
    isSearching,
    searchError,
    searchReset,
    searchStart: () => search(query),
  }
}
