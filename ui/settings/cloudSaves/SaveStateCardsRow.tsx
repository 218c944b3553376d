/*
 * Lays out the save states of one game as a scrolling row of cards, and carries out their deletes
 * and renames. Both requests go through one helper that checks the answer and then reloads the
 * surrounding table, from which the new states come back in as props.
 */
import type { ListedFileState } from '../../../common/channel/saves'
import { isServiceFailure, type ServiceAnswer, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import { useTableData } from '../../kit/table/TableDataContext'
import { answerWithin } from '../../state/loader/answerWithin'
import { SaveStateCard } from './SaveStateCard'

/** The states of one game, newest first. */
export function SaveStateCardsRow({ states }: { states: readonly ListedFileState[] }) {
  const { refresh } = useTableData()
  /** A state that the service no longer knows was deleted, and only the answer to that was lost. */
  const changed = async (request: Promise<ServiceAnswer<unknown>>, failureText: string) => {
    const answer = await answerWithin(request)
    // A 404 is let through as "gone"; other failures throw before the table is refreshed.
    const isGone = isServiceFailure(answer) && answer?.statusCode === 404
    if (!isGone) serviceAnswerOrThrow(answer, failureText)
    await refresh({ silent: true })
    return !isGone
  }
  const remove = async ({ id }: ListedFileState) => {
    // The result is ignored: a state that was already gone is what the player wanted.
    await changed(ipc.apiUserFileStates.userFileStateDelete(id), 'Failed to delete. Please try again.')
  }
  const rename = async ({ id }: ListedFileState, title: string) => {
    const update = ipc.apiUserFileStates.userFileStateUpdate(id, { title })
    const isThere = await changed(update, 'Failed to rename. Please try again.')
    // Here a vanished state is a failure. The error reaches the rename dialog, which reports it.
    if (!isThere) throw new Error('This save state has been deleted.')
  }
  return (
    <HorizontalScrollRow
      className="px-3 py-3"
      itemWidth={180}
      gap={12}
      items={states.map((state) => ({
        id: state.id,
        content: (
          <SaveStateCard state={state} onDelete={() => remove(state)} onRename={(title) => rename(state, title)} />
        ),
      }))}
    />
  )
}
