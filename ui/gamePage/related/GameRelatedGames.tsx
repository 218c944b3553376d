import { memo, type RefObject, useEffect, useRef } from 'react'
import { JobStatus, JobType } from '../../../common/enumerations'
import type { Game } from '../../../common/records'
import { CoverCard } from '../../kit/covers/CoverCard'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import { useJobQueue } from '../../state/jobs/JobQueueProvider'
import { useFinishedJobs } from '../../state/jobs/JobQueueStore'
import { useLoaded } from '../../state/loader/useLoaded'
import { RelatedGameCard } from './RelatedGameCard'
import { RelatedGamesGeneratePanel } from './RelatedGamesGeneratePanel'
import { RelatedFailure } from './RelatedNotice'
import { relatedGamesLoader } from './relatedGames'
import './related.css'

/** The root of the page, which comes into view when another game takes the place of this one. */
export type PageRef = RefObject<HTMLElement | null>

export interface GameRelatedGamesProps {
  game: Game
  gamePageRef: PageRef
}

const PLACEHOLDERS = Array.from({ length: 16 }, (_, id) => ({
  id,
  content: <CoverCard picture={null} title="" subtitle=" " onOpen={() => undefined} isLoading />,
}))

/** Games like the one that the page shows. Where the service knows none, it can be asked to find some. */
export const GameRelatedGamesV2 = memo(({ game, gamePageRef }: GameRelatedGamesProps) => {
  const { value: games, error, retry } = useLoaded(relatedGamesLoader, game.id)
  const generation = useGeneration(game)
  const sectionRef = useRef<HTMLDivElement>(null)

  if (games === undefined && error !== undefined) return <RelatedFailure text={error} onRetry={retry} />
  if (games?.length === 0)
    return (
      <RelatedGamesGeneratePanel
        {...generation}
        canGenerate={Boolean(game.id)}
        willGenerateResearch={!game.hasResearch && !game.description?.trim()}
      />
    )
  const items = games?.map((related) => ({
    id: related.id,
    content: <RelatedGameCard game={related} gamePageRef={gamePageRef} sectionRef={sectionRef} />,
  }))
  return (
    <div ref={sectionRef}>
      <HorizontalScrollRow key={game.id} title="Related games" items={items ?? PLACEHOLDERS} itemWidth={136} gap={14} />
    </div>
  )
})

/** The job that finds related games of this game, in the core's queue. */
function useGeneration({ id: gameId, title }: Game) {
  const { jobQueueInfo, activityRefresh } = useJobQueue()
  const jobId = `${JobType.GAME_RELATED_GENERATE}_${gameId}`
  const activeJob = jobQueueInfo.jobs.find(({ id }) => id === jobId)
  const finishedStatus = useFinishedJobs()[jobId]?.status
  useEffect(() => {
    // The loader has logged a failure, and the section shows it.
    if (finishedStatus === JobStatus.COMPLETED) relatedGamesLoader.load(gameId, { force: true }).catch(() => undefined)
  }, [finishedStatus, gameId])
  return {
    finishedStatus,
    hasActiveJob: activeJob !== undefined,
    isRunning: activeJob?.status === JobStatus.RUNNING,
    onGenerate: async () => {
      if (!activeJob && !finishedStatus)
        await ipc.apiJobQueue.jobAdd({
          type: JobType.GAME_RELATED_GENERATE,
          options: { gameId, gameTitle: title || 'Unknown game' },
        })
      await activityRefresh()
    },
  }
}
