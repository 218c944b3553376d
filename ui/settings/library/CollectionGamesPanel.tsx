import { useEffect, useEffectEvent } from 'react'
import type { UserCollection } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { gamePageUrl } from '../../game/gamePageUrl'
import { Spinner } from '../../kit/Spinner'
import { CollectionGameGrid } from '../../library/collections/CollectionGameGrid'
import { answerWithin } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

const collectionLoader = keyedLoaderCreate(
  '[CollectionsSettings] The games of a collection could not be loaded',
  async (key: string) => serviceContentOrThrow(await answerWithin(ipc.apiVantor.userCollectionGet(key))),
)

interface CollectionGamesPanelProps {
  collection: UserCollection
  /** The games could not be loaded. */
  onFailure: () => void
}

/** The games of one collection, below its row. */
export function CollectionGamesPanel({ collection: { id, kind }, onFailure }: CollectionGamesPanelProps) {
  const { navigate } = useHistoryNavigate()
  const { value, error } = useLoaded(collectionLoader, kind === 'CUSTOM' ? id : kind)
  const hasFailed = error !== undefined && !value
  const onFailureLatest = useEffectEvent(onFailure)
  useEffect(() => {
    if (hasFailed) onFailureLatest()
  }, [hasFailed])

  const games = value?.collectionGames ?? []
  if (!value) return <Spinner size={28} className="py-10" />
  if (games.length === 0) return <p className="px-5 pb-5 text-compact text-steel">No games in this collection yet.</p>
  return (
    <div className="h-[26rem] px-5 pb-4">
      <CollectionGameGrid
        collectionGames={games}
        targetColumns={8}
        onGameClick={(gameId, systemCode) => navigate(gamePageUrl({ id: gameId, systemCode }))}
      />
    </div>
  )
}
