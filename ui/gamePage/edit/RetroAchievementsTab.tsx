/*
 * Shows a game's achievements once it is linked to RetroAchievements, and a search for the
 * matching record until then. The choice rests on `game.idRa` alone. In the search,
 * `useLinkCandidates` holds what was found and chosen, while the tab keeps the query and one
 * message line that searching and linking share. A confirmed link ends in `onLinked`, and the
 * achievements appear when the parent hands down a game that carries the new id.
 */
import { useState } from 'react'
import { countText } from '../../../common/countText'
import type { Game, MatchCandidate } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { AchievementListPanel } from '../../achievements/AchievementListPanel'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ActionButton } from '../../kit/ComponentKit'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { type LinkCandidate, LinkSearch, useLinkCandidates } from './LinkSearch'

interface RetroAchievementsTabProps {
  game: Game
  onLinked: () => Promise<void>
}

/** The service writes the linked record's title, or the whole record. */
const matchTitle = ({ matchRa }: Game): string => {
  // `typeof null` is 'object', so the value is tested for truth first. Both 'Some Game' and {
  // title: 'Some Game' } give 'Some Game'; any value without a text title gives ''.
  const title: unknown = matchRa && typeof matchRa === 'object' ? (matchRa as { title?: unknown }).title : matchRa
  return typeof title === 'string' ? title : ''
}

/** The game's achievements, or the way to them. */
export function RetroAchievementsTab({ game, onLinked }: RetroAchievementsTabProps) {
  // A missing id becomes NaN or 0 here, and both lead to the search, as does a negative one. An id
  // written as text, such as '42', counts as linked.
  const idRa = Number(game.idRa)
  if (!Number.isFinite(idRa) || idRa <= 0) return <RaLink game={game} onLinked={onLinked} />
  return (
    <div className="edit-tab edit-tab-filled">
      <div className="kit-card edit-box">
        <div>
          <h3 className="kit-field-label">Linked game</h3>
          <p className="edit-box-title mt-1">{matchTitle(game) || 'RetroAchievements game'}</p>
        </div>
      </div>
      <AchievementListPanel game={game} embedded className="min-h-0 flex-1" />
    </div>
  )
}

/**
 * Serves both as the React key and as the mark of the chosen candidate. The id is joined by title
 * and score, so entries that share a target but differ in either can be told apart: 42, 'Some
 * Game' and 0.9 give '42:Some Game:0.9'.
 */
const candidateKeyOf = ({ targetId, targetTitle, score }: MatchCandidate) => `${targetId}:${targetTitle}:${score}`

function RaLink({ game, onLinked }: RetroAchievementsTabProps) {
  // Read once, as the first value of the search field. A later change of the game's title changes
  // the placeholder but not what the player has typed.
  const queryAtStart = game.title || matchTitle(game)
  const [query, setQuery] = useState(queryAtStart)
  const [message, setMessage] = useState<string | null>(null)
  const [isLinking, linkRun] = useBusyAction()
  // Catches its own failures and turns them into the message, as `useLinkCandidates` expects. The
  // hook has already emptied the old list by then, so a failed search leaves no candidates behind.
  const { candidates, selected, search } = useLinkCandidates(candidateKeyOf, async (text, onFound) => {
    setMessage(null)
    try {
      const answer = serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.gameRaMatchesGet(game.id, text)))
      // One game is asked about, so just the first result is read. A missing result or match list
      // counts as nothing found.
      const found = answer.results?.[0]?.matches ?? []
      onFound(found)
      if (!found.length) setMessage('No RetroAchievements matches found. Try another title.')
    } catch (error) {
      setMessage(ipcErrorMessage(error, 'Failed to search RetroAchievements matches.'))
    }
  })

  // One promise from the confirmation to the reload, kept apart from `link`, so these steps go on
  // in order even after `link` has stopped waiting for them.
  const linkTell = async ({ targetId }: MatchCandidate) => {
    const answer = serviceAnswerOrThrow(await ipc.apiVantor.gameRaConfirmLink(game.id, String(targetId)))
    toastSuccess(answer?.message || 'RetroAchievements linked.')
    await onLinked()
  }
  const link = (candidate: MatchCandidate) =>
    linkRun(async () => {
      setMessage(null)
      try {
        // The service fetches the game's achievements first. A link that comes later is told, too.
        await answerWithin(linkTell(candidate))
      } catch (error) {
        const text = ipcErrorMessage(error, 'Failed to link RetroAchievements record.')
        setMessage(text)
        toastError(text)
      }
    })

  return (
    <div className="edit-tab">
      <LinkSearch
        intro="This game is not linked to RetroAchievements yet. Search for the matching RA title below. Only unlinked records on the same system are shown."
        label="Search RetroAchievements"
        placeholder={queryAtStart || 'Search RetroAchievements'}
        query={query}
        onQueryChange={setQuery}
        {...search}
        message={message}
        emptyText="Search for a game to see RetroAchievements match candidates."
        candidates={candidates.map((candidate): LinkCandidate => {
          // The record's data may be missing. Testing for a number rather than for truth keeps a
          // count of 0 in the line and drops just the unknown ones.
          const { numAchievements, points } = candidate.targetData ?? {}
          return {
            key: candidateKeyOf(candidate),
            title: candidate.targetTitle,
            meta: [
              game.systemCode,
              typeof numAchievements === 'number' && countText(numAchievements, 'achievement'),
              typeof points === 'number' && countText(points, 'pt'),
            ],
            score: candidate.score,
          }
        })}
      >
        <ActionButton disabled={!selected} loading={isLinking} onClick={() => selected && link(selected)}>
          Link game
        </ActionButton>
      </LinkSearch>
    </div>
  )
}
