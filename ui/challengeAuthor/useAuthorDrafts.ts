import { useState } from 'react'
import type { SystemCodeType } from '../../common/enumerations'
import type { ChallengeDraft, Id } from '../../common/records'
import { toastError } from '../kit/AppToasts'
import { raBadgeUrl } from '../state/achievements/raProgress'
import { adminChallengesLoad, challengeDraftsLoader } from '../state/challenges/ChallengeSetsStore'
import { answerWithin } from '../state/loader/answerWithin'
import { ipcErrorMessage } from '../state/loader/channelErrors'
import { useLoaded } from '../state/loader/useLoaded'
import { challengeStateDownload } from '../webEmulator/session/challengeStateDownload'
import { isScoringValid, type ScoringField, type ScoringTimes, scoringTimesOf } from './authorScoring'

export interface AuthorGame {
  gameId: Id
  systemCode: SystemCodeType | undefined
  romHash: string
}

const TIMES_NONE: ScoringTimes = { limit: 10, twoStar: 9, threeStar: 7, rainbow: 5 }

/** The drafts that the service has for a game, and the one that the author works on, with the times that he has changed. */
export function useAuthorDrafts({ gameId, systemCode, romHash }: AuthorGame, isActive: boolean) {
  const query = { gameId, systemCode, romHash: romHash.toLowerCase(), status: undefined }
  const { value: rows = [], isLoading, error, retry } = useLoaded(challengeDraftsLoader, isActive ? query : null)
  const [selectedId, setSelectedId] = useState<Id>('')
  const selected = rows.find(({ id }) => id === selectedId) ?? rows[0] ?? null

  // Changed times belong to the draft as it was loaded.
  const [edited, setEdited] = useState<{ draft: ChallengeDraft; times: ScoringTimes } | null>(null)
  const times = edited && edited.draft === selected ? edited.times : selected ? scoringTimesOf(selected) : TIMES_NONE
  const validTimeLimit = isScoringValid(times)
  const hasStart = Boolean(selected?.urlState)

  return {
    rows,
    rowsLoading: isLoading,
    rowsError: error,
    rowsRetry: retry,
    selected,
    setSelectedId,
    challengePickerOptions: rows.map((row) => ({
      id: row.id,
      label: [row.title, `RA ${row.sourceRaAchievementId}`, row.status].filter(Boolean).join(' · '),
      description: row.objectiveText || undefined,
      badgeImageUrl: row.sourceBadgeName ? raBadgeUrl(row.sourceBadgeName) : undefined,
      isActive: row === selected,
    })),

    times,
    timeSet: (field: ScoringField, seconds: number) =>
      selected && setEdited({ draft: selected, times: { ...times, [field]: seconds } }),
    validTimeLimit,
    publishValid: selected?.validation?.valid ?? (hasStart && Boolean(selected?.successTrigger) && validTimeLimit),

    /**
     * Downloads the starting point of a draft. Where its signed address has run out, the list stays as it is all the same,
     * and with it the times that the author has changed.
     */
    async startDownload({ id, urlState }: ChallengeDraft): Promise<Blob> {
      if (!urlState) throw new Error('This challenge has no starting state.')
      return challengeStateDownload(urlState, async () => {
        const drafts = await answerWithin(ipc.apiChallenges.adminChallengesGet(query))
        return drafts.find((draft) => draft.id === id)?.urlState
      })
    },
    draftsReload: () =>
      adminChallengesLoad(query, { force: true }).catch((error) => {
        toastError(ipcErrorMessage(error, 'Could not load challenge drafts.'))
      }),
  }
}
