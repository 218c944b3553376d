/*
 * Puts together the media tab of the game editor: the game's own assets, a tab for each outside
 * source, a preview dialog and the upload sheet. The chosen tab shows `CatalogAssets`, or
 * `SourceAssetsTab` if the game is linked to that source, or else a search or hint for linking it.
 * Actions report through the one `run` of `useBanners`, whose banners stand above the content, and
 * await `onSynced` so that the game is read again. Banners, previews and uploads are held at the
 * top and so outlive a change of tab.
 */
import { Upload } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { AssetType } from '../../../../common/enumerations'
import type { Game, GameAsset } from '../../../../common/records'
import { serviceAnswerOrThrow } from '../../../../common/serviceAnswer'
import { SCENES } from '../../../game/media/mediaSlides'
import { AlertBox } from '../../../kit/AlertBox'
import { PlainButton } from '../../../kit/ComponentKit'
import { ConfirmDialog } from '../../../kit/dialog/ConfirmDialog'
import { Modal } from '../../../kit/Modal'
import { Spinner } from '../../../kit/Spinner'
import { type Tab, Tabs } from '../../../kit/Tabs'
import { useCloseOnce } from '../../../kit/useCloseOnce'
import { useAuth } from '../../../state/account/AuthenticationProvider'
import { useBusyAction } from '../../../state/loader/useBusyAction'
import { MediaCarousel } from '../../media/MediaCarousel'
import { AssetTile, assetTileName } from './AssetTile'
import { AssetUploadQueue } from './AssetUploadQueue'
import { type AssetSourceKey, assetSources } from './assetSources'
import { gameAssetsAll } from './gameAssetsAll'
import { IgdbLinkSearch, igdbMetadataSync, LaunchBoxLinkSearch } from './MediaLinkSearch'
import { type PreviewShow, SourceAssetsTab, useSourcePreviews } from './SourceAssetsTab'
import { type BannersRun, useBanners } from './useBanners'
import { useUploadQueue } from './useUploadQueue'
import './assets.css'

interface MediaAssetsTabProps {
  game: Game
  /** Reads the game's records anew; awaited after each change. */
  onSynced: () => Promise<void>
  /** After a link to IGDB or Steam for which the player has waited. */
  onConfirmSyncComplete: () => void
}

const RA_UNLINKED =
  'This console game is not linked to RetroAchievements yet. Link it from the RetroAchievements settings tab first.'

/** All pictures and films of the game: what the catalogue has, and what others have. */
export function MediaAssetsTab({ game, onSynced, onConfirmSyncComplete }: MediaAssetsTabProps) {
  const [tab, setTab] = useState<'assets' | AssetSourceKey>('assets')
  // Shared by the IGDB and LaunchBox searches, so text typed in one is there in the other. It
  // starts as the game's title and does not follow later changes of it.
  const [query, setQuery] = useState(game.title ?? '')
  // List and position are kept together because one dialog serves the own assets as well as those
  // of the sources. Null means closed.
  const [preview, setPreview] = useState<{ assets: GameAsset[]; index: number } | null>(null)
  const { banners, bannersSet, run } = useBanners()
  // Held here because `SourceAssetsTab` is keyed by its source and mounted afresh on each change
  // of tab, which would lose anything kept inside it.
  const previews = useSourcePreviews()
  // A link can finish after this tab is unmounted. It must not reach the callback then, which
  // could close the dialog of the next game.
  const closeIfOpen = useCloseOnce(onConfirmSyncComplete)
  const uploads = useUploadQueue({ gameId: game.id, bannersSet, onSynced })

  const onPreview: PreviewShow = (assets, index) => {
    // The page behind the dialog may be playing a trailer, too.
    for (const video of document.querySelectorAll('video')) video.pause()
    // A negative index, such as `findIndex` gives for no match, opens the first asset.
    setPreview({ assets, index: Math.max(0, index) })
  }
  const search = { game, query, onQueryChange: setQuery, bannersRun: run, bannersSet, onSynced }
  // Shown only for a source that the game is not linked to. The elements are created on each
  // render, but only the one for the current tab is mounted; a source without an entry would leave
  // the space empty.
  const searches: Partial<Record<AssetSourceKey, ReactNode>> = {
    igdb: <IgdbLinkSearch {...search} onLinked={closeIfOpen} />,
    launchbox: <LaunchBoxLinkSearch {...search} />,
    ra: <p>{RA_UNLINKED}</p>,
    steam: <p>This PC game is not linked to Steam yet.</p>,
  }
  // The sources follow in the key order of `assetSources`, and `isShown` decides for this game
  // which of them appear.
  const tabs: Tab<'assets' | AssetSourceKey>[] = [
    { key: 'assets', label: 'Vantor' },
    ...(Object.keys(assetSources) as AssetSourceKey[]).map((key) => ({
      key,
      label: assetSources[key].name,
      show: assetSources[key].isShown(game),
    })),
  ]

  return (
    <div className="edit-tab">
      <Tabs tabs={tabs} activeTab={tab} onTabChange={setTab} tabSize="compact" tabsStripOnly />
      {banners.success && <AlertBox type="success" title={banners.success} />}
      {banners.error && <AlertBox type="error" title={banners.error} />}
      {tab === 'assets' ? (
        <CatalogAssets
          game={game}
          bannersRun={run}
          onSynced={onSynced}
          onPreview={onPreview}
          onUploadOpen={() => uploads.setIsOpen(true)}
        />
      ) : assetSources[tab].isLinked(game) ? (
        <SourceAssetsTab
          key={tab}
          source={tab}
          game={game}
          previews={previews}
          bannersRun={run}
          onSynced={onSynced}
          onPreview={onPreview}
        >
          {tab === 'igdb' && <IgdbMetadata game={game} bannersRun={run} onSynced={onSynced} />}
        </SourceAssetsTab>
      ) : (
        searches[tab]
      )}
      <Modal label="Media preview" isOpen={preview !== null} closeModal={() => setPreview(null)} lockScroll>
        {preview && (
          <div className="asset-preview">
            <MediaCarousel
              assets={preview.assets}
              initialIndex={preview.index}
              thumbnailHeight={88}
              thumbnailGap={8}
              showAllAssets
            />
          </div>
        )}
      </Modal>
      <AssetUploadQueue gameTitle={game.title || game.id} uploads={uploads} />
    </div>
  )
}

/**
 * The lowest number comes first. Assets of equal rank are then sorted by type, so `ARTWORK` stands
 * before `LOGO`.
 */
const rankOf = ({ type }: GameAsset) => (type === AssetType.VIDEO_TRAILER ? 0 : SCENES.includes(type) ? 1 : 2)

/** Trailers, then screenshots, then all others by their kind. */
export const catalogAssetsOrder = (game: Game): GameAsset[] =>
  gameAssetsAll(game).sort((one, other) => rankOf(one) - rankOf(other) || one.type.localeCompare(other.type))

interface CatalogAssetsProps {
  game: Game
  bannersRun: BannersRun
  onSynced: () => Promise<void>
  onPreview: PreviewShow
  onUploadOpen: () => void
}

function CatalogAssets({ game, bannersRun, onSynced, onPreview, onUploadOpen }: CatalogAssetsProps) {
  // Delete is offered only on assets that carry this id. The check for null in the list matters,
  // since an asset with a null owner would otherwise match a player without an id.
  const { userId } = useAuth()
  // Both the asset in question and the state of the dialog, which is open while this is not null.
  const [assetToDelete, setAssetToDelete] = useState<GameAsset | null>(null)
  // Tracks only whether the deletion is running; its outcome is told by `bannersRun`, which is
  // nested inside.
  const [isDeleting, run] = useBusyAction()
  // The index given to `onPreview` counts in this sorted order, so this same array has to be
  // passed along with it.
  const assets = catalogAssetsOrder(game)

  const assetDelete = ({ id }: GameAsset) =>
    run(() =>
      bannersRun({ failure: 'Failed to delete asset.', isReasonTold: true }, async () => {
        // Must throw on an error body before the dialog is closed, so after a refusal it stays
        // open for another try.
        serviceAnswerOrThrow(await ipc.apiVantor.gameMetadataAssetDelete(game.id, id))
        // Closes as soon as the record is deleted, without waiting for the game to be read again.
        setAssetToDelete(null)
        await onSynced()
        return 'Asset deleted.'
      }),
    )

  return (
    <>
      <button type="button" className="kit-card edit-box asset-upload-card" onClick={onUploadOpen}>
        <span className="min-w-0 flex-1">
          <span className="edit-box-title">Upload image assets</span>
          <span className="block">
            Choose multiple images, set type/region/label, then submit disabled assets for admin review.
          </span>
        </span>
        <span className="kit-button-plain">
          <Upload size={15} aria-hidden />
          Open Uploader
        </span>
      </button>
      {assets.length === 0 ? (
        <p>No assets exist yet.</p>
      ) : (
        <section className="flex flex-col gap-4">
          <header className="flex items-baseline justify-between">
            <h3 className="edit-box-title">Assets</h3>
            <span className="text-steel">{assets.length} asset(s)</span>
          </header>
          <div className="asset-grid">
            {assets.map((asset, index) => (
              <div key={asset.id} className="flex min-w-0 flex-col gap-2">
                <AssetTile asset={asset} width="100%" height="auto" onClick={() => onPreview(assets, index)} />
                {userId !== null && asset.userId === userId && (
                  <PlainButton
                    size="small"
                    disabled={isDeleting && asset === assetToDelete}
                    onClick={() => setAssetToDelete(asset)}
                  >
                    Delete Asset
                  </PlainButton>
                )}
              </div>
            ))}
          </div>
        </section>
      )}
      <ConfirmDialog
        isOpen={assetToDelete !== null}
        title="Delete asset?"
        message={`This will delete "${assetToDelete && assetTileName(assetToDelete)}" from the database.`}
        confirmLabel="Delete Asset"
        isWorking={isDeleting}
        onConfirm={() => assetToDelete && assetDelete(assetToDelete)}
        onClose={() => setAssetToDelete(null)}
      />
    </>
  )
}

/** Offers to fill in who made the game, where the catalogue does not know. */
function IgdbMetadata({ game, bannersRun, onSynced }: Pick<CatalogAssetsProps, 'game' | 'bannersRun' | 'onSynced'>) {
  const [isSyncing, run] = useBusyAction()
  // A count wins over the list even when it is 0; the list's length is used only if the count is
  // null or undefined. With 0 developers and 2 publishers the card reads `Missing IGDB metadata:
  // developer.`
  const missing = [
    !(game.numDevelopers ?? game.gameDevelopers?.length) && 'developer',
    !(game.numPublishers ?? game.gamePublishers?.length) && 'publisher',
  ].filter(Boolean)
  // Has to stay below `useBusyAction`, because React needs the same hooks to run on each render.
  if (missing.length === 0) return null
  const sync = () =>
    run(() =>
      bannersRun({ failure: 'Failed to sync IGDB metadata for this game.' }, async () => {
        // May come back empty, in which case a general sentence is shown as the success. The game
        // is read again before that, so the card can vanish once both makers are known.
        const text = await igdbMetadataSync(game.id)
        await onSynced()
        return text || 'IGDB metadata synced.'
      }),
    )
  return (
    <div className="kit-card edit-box">
      <p className="flex-1">Missing IGDB metadata: {missing.join(' and ')}.</p>
      <PlainButton disabled={isSyncing} onClick={sync}>
        {isSyncing && <Spinner size={16} />}
        {isSyncing ? 'Syncing IGDB metadata...' : 'Sync IGDB metadata'}
      </PlainButton>
    </div>
  )
}
