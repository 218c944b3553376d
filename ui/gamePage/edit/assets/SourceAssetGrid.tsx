import type { Game } from '../../../../common/records'
import { PlainButton } from '../../../kit/ComponentKit'
import { AssetTile } from './AssetTile'
import { type SourceAssetItem, sourceItemToAsset } from './sourceAssetItems'
import './assets.css'

interface SourceAssetGridProps {
  items: SourceAssetItem[]
  game: Game
  /** Of the item that is being taken over. */
  syncingKey: string | null
  disabled: boolean
  /** Taken over since the section was opened. */
  syncedKeys: ReadonlySet<string>
  onSyncSingle: (item: SourceAssetItem) => void
  onPreview: (item: SourceAssetItem, items: SourceAssetItem[]) => void
}

/** What another catalogue has of the game, each with the way to take it over. */
export function SourceAssetGrid({
  items,
  game,
  syncingKey,
  disabled,
  syncedKeys,
  onSyncSingle,
  onPreview,
}: SourceAssetGridProps) {
  if (items.length === 0) return <p className="kit-card edit-box">No source assets found.</p>
  return (
    <div className="asset-grid">
      {items.map((item) => (
        <div key={item.key} className="flex min-w-0 flex-col gap-2">
          <AssetTile
            asset={sourceItemToAsset(item, game)}
            width="100%"
            height="auto"
            label={item.title}
            imageUrl={item.isVideo ? undefined : item.thumbUrl || item.sourceUrl || undefined}
            onClick={() => onPreview(item, items)}
          />
          {!item.isNew || syncedKeys.has(item.key) ? (
            <span className="asset-synced">Synced</span>
          ) : (
            <PlainButton size="small" disabled={disabled || syncingKey !== null} onClick={() => onSyncSingle(item)}>
              {item.key === syncingKey ? 'Syncing...' : 'Sync Asset'}
            </PlainButton>
          )}
        </div>
      ))}
    </div>
  )
}

const PLACEHOLDERS = 12

export const AssetTileSkeletonGrid = () => (
  <div className="asset-grid" aria-hidden>
    {Array.from({ length: PLACEHOLDERS }, (_, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same.
      <div key={index} className="flex flex-col gap-2">
        <div className="asset-tile">
          <span className="kit-skeleton aspect-3/4" />
          <span className="kit-skeleton mt-2 h-3 w-3/4" />
          <span className="kit-skeleton mt-2 h-2.5 w-1/2" />
        </div>
        <span className="kit-skeleton h-7" />
      </div>
    ))}
  </div>
)
