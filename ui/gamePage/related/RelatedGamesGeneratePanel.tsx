/*
 * Tells the player that a game has no related games yet and offers to start a job that finds some.
 * The state of the job comes in through the props; the panel itself just tracks its own call of
 * onGenerate. From these it derives the icon, title, text, note and button, moving from the offer
 * through the queue to the outcome.
 */
import { JobStatus } from '../../../common/enumerations'
import { ActionButton } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { RelatedNotice } from './RelatedNotice'

interface RelatedGamesGeneratePanelProps {
  canGenerate: boolean
  /** Of the last job, while the program remembers it. */
  finishedStatus: JobStatus | undefined
  hasActiveJob: boolean
  isRunning: boolean
  /** The game has no research text yet, so the job generates that first. */
  willGenerateResearch: boolean
  onGenerate: () => Promise<void>
}

export function RelatedGamesGeneratePanel(panel: RelatedGamesGeneratePanelProps) {
  const { canGenerate, finishedStatus, hasActiveJob, isRunning, willGenerateResearch, onGenerate } = panel
  const [isStarting, run] = useBusyAction()
  // The two overlap to cover the whole wait: isStarting lasts from the press until onGenerate
  // settles, and hasActiveJob holds while the job is in the queue.
  const isBusy = isStarting || hasActiveJob
  const title = !hasActiveJob
    ? 'No related games yet'
    : willGenerateResearch
      ? 'Generating research and related games'
      : 'Generating related games'
  // The button needs both no active job and no finished status, so it stays hidden after a failed
  // job as well, for as long as that status is passed in.
  return (
    <RelatedNotice
      icon={isBusy ? <Spinner size={26} /> : '?'}
      title={title}
      text={panelText(panel)}
      note={hasActiveJob && (isRunning ? 'Running in queue' : 'Waiting in queue')}
      action={
        !hasActiveJob &&
        !finishedStatus && (
          <ActionButton disabled={!canGenerate} loading={isBusy} onClick={() => run(onGenerate)}>
            {isBusy ? 'Starting...' : 'Generate related games'}
          </ActionButton>
        )
      }
    />
  )
}

/**
 * The order decides: a finished status wins over an active job, and COMPLETED has to be tested
 * first because the second check takes each remaining status as a failure.
 */
function panelText({ finishedStatus, hasActiveJob, willGenerateResearch }: RelatedGamesGeneratePanelProps): string {
  if (finishedStatus === JobStatus.COMPLETED) return 'Related games were generated. Refreshing suggestions now.'
  if (finishedStatus) return 'Related games could not be generated for this game.'
  if (hasActiveJob) return 'This can take a little while. You can leave this page and the queue will keep working.'
  return willGenerateResearch
    ? 'This game does not have a description yet. AI will research it before generating suggestions.'
    : 'This game does not have related games yet. You can use AI to generate suggestions for you.'
}
