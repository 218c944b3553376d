import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import type { Game, GameAsset } from '../../../../common/records'
import { serviceAnswerOrThrow } from '../../../../common/serviceAnswer'
import { PlainButton } from '../../../kit/ComponentKit'
import { useBusyAction } from '../../../state/loader/useBusyAction'
import { type AssetSourceKey, assetSources, type SourcePreview } from './assetSources'
import { AssetTileSkeletonGrid, SourceAssetGrid } from './SourceAssetGrid'
import { type SourceAssetItem, sourceItemToAsset } from './sourceAssetItems'
import type { BannersRun } from './useBanners'

export type PreviewShow = (assets: GameAsset[], index: number) => void

interface SourceAssetsTabProps {
  source: AssetSourceKey
  game: Game
  previews: SourcePreviews
  bannersRun: BannersRun
  onSynced: () => Promise<void>
  onPreview: PreviewShow
  children?: ReactNode
}

/** What the sources have of the game, and what was taken over, for as long as the section is open. */
export function useSourcePreviews() {
  const [held, setHeld] = useState<Partial<Record<AssetSourceKey, SourcePreview>>>({})
  const [syncedKeys, setSyncedKeys] = useState<ReadonlySet<string>>(new Set())
  return {
    held,
    syncedKeys,
    previewSet: (source: AssetSourceKey, preview: SourcePreview) => setHeld((held) => ({ ...held, [source]: preview })),
    syncedAdd: (key: string) => setSyncedKeys((keys) => new Set(keys).add(key)),
  }
}

export type SourcePreviews = ReturnType<typeof useSourcePreviews>

/** The pictures and films that a linked catalogue has of the game. */
export function SourceAssetsTab({
  source,
  game,
  previews,
  bannersRun,
  onSynced,
  onPreview,
  children,
}: SourceAssetsTabProps) {
  const { name, preview, syncAll, syncSingle } = assetSources[source]
  const [isLoading, setIsLoading] = useState(false)
  const [isSyncing, run] = useBusyAction()
  /** Of the asset that is being taken over; null while it is all of them. */
  const [syncingKey, setSyncingKey] = useState<string | null>(null)
  const held = previews.held[source]

  const load = async (isForced: boolean) => {
    setIsLoading(true)
    try {
      previews.previewSet(source, await preview(game.id, isForced))
    } finally {
      setIsLoading(false)
    }
  }
  const loadTell = (isForced: boolean) =>
    bannersRun({ failure: `Failed to load ${name} assets.`, isReasonTold: source === 'ra', keepsSuccess: true }, () =>
      load(isForced),
    )

  const isHeld = held !== undefined
  const missingLoad = useEffectEvent(() => {
    if (!isHeld) void loadTell(false)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each source is loaded when its tab is shown first.
  useEffect(() => missingLoad(), [source])

  /** The success message stays although the list below could not be loaded again. */
  const refresh = async () => {
    await onSynced()
    await load(false).catch((error) => console.error('[MediaAssets] The preview was not loaded again:', error))
  }

  const allSync = () =>
    run(async () => {
      setSyncingKey(null)
      await bannersRun({ failure: `Failed to sync ${name} assets.` }, async () => {
        const text = await syncAll(game.id)
        await refresh()
        return text
      })
    })
  const singleSync = (item: SourceAssetItem) =>
    run(async () => {
      setSyncingKey(item.key)
      await bannersRun({ failure: 'Failed to sync asset.', isReasonTold: true }, async () => {
        const answer = serviceAnswerOrThrow(await syncSingle(game.id, item.payload), 'Failed to sync asset.')
        if (answer?.success === false) throw new Error([answer.message].flat().join(' ') || 'Failed to sync asset.')
        previews.syncedAdd(item.key)
        await refresh()
        return 'Asset synced.'
      })
    })

  const isSyncingAll = isSyncing && syncingKey === null
  const isBusy = isLoading || isSyncingAll
  return (
    <div className="flex flex-col gap-4">
      <header className="kit-card edit-box">
        <div className="min-w-0 flex-1">
          <h3 className="edit-box-title">{name} Assets</h3>
          <p>
            {held?.total ?? 0} asset(s), {held?.new ?? 0} new
          </p>
        </div>
        <PlainButton disabled={isBusy} onClick={() => loadTell(true)}>
          {isLoading ? 'Loading...' : 'Refresh'}
        </PlainButton>
        <PlainButton disabled={isBusy || !held?.new} onClick={allSync}>
          {isSyncingAll ? 'Syncing...' : 'Sync New Assets'}
        </PlainButton>
      </header>
      {isLoading && !held ? (
        <AssetTileSkeletonGrid />
      ) : (
        <SourceAssetGrid
          items={held?.items ?? []}
          game={game}
          syncingKey={isSyncing ? syncingKey : null}
          disabled={isSyncingAll}
          syncedKeys={previews.syncedKeys}
          onSyncSingle={singleSync}
          onPreview={(item, items) =>
            onPreview(
              items.map((shown) => sourceItemToAsset(shown, game)),
              items.indexOf(item),
            )
          }
        />
      )}
      {children}
    </div>
  )
}
