import type { ListedFileState } from '../../../common/channel/saves'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import { useTableData } from '../../kit/table/TableDataContext'
import { answerWithin } from '../../state/loader/answerWithin'
import { SaveStateCard } from './SaveStateCard'

/** The states of one game, newest first. */
export function SaveStateCardsRow({ states }: { states: readonly ListedFileState[] }) {
  const { refresh } = useTableData()
  const remove = async ({ id }: ListedFileState) => {
    const answer = await answerWithin(ipc.apiUserFileStates.userFileStateDelete(id))
    serviceAnswerOrThrow(answer, 'Failed to delete. Please try again.')
    await refresh({ silent: true })
  }
  const rename = async ({ id }: ListedFileState, title: string) => {
    const answer = await answerWithin(ipc.apiUserFileStates.userFileStateUpdate(id, { title }))
    serviceAnswerOrThrow(answer, 'Failed to rename. Please try again.')
    await refresh({ silent: true })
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
