import type { AssetSyncAnswer, AssetsCreated } from '../../../../common/channel'
import { SystemCodeType } from '../../../../common/enumerations'
import type { AssetPreview, Game, Id } from '../../../../common/records'
import { type ServiceAnswer, serviceAnswerOrThrow } from '../../../../common/serviceAnswer'
import {
  igdbPreviewItems,
  launchBoxPreviewItems,
  raPreviewItems,
  type SourceAssetItem,
  steamPreviewItems,
} from './sourceAssetItems'

export interface SourcePreview {
  total: number
  new: number
  items: SourceAssetItem[]
}

interface SourceOfAssets {
  /** In texts and as the tab's label. */
  name: string
  isShown: (game: Game) => boolean
  isLinked: (game: Game) => boolean
  preview: (gameId: Id, isForced: boolean) => Promise<SourcePreview>
  /** Takes over all that is new, and returns what to tell the player. */
  syncAll: (gameId: Id) => Promise<string>
  syncSingle: (gameId: Id, asset: Partial<AssetPreview>) => Promise<ServiceAnswer<AssetSyncAnswer>>
}

export type AssetSourceKey = 'igdb' | 'launchbox' | 'ra' | 'steam'

const isPc = ({ systemCode }: Game) => systemCode === SystemCodeType.PC
const isGiven = (id: unknown) => id !== null && id !== undefined && String(id).trim() !== ''

type Counts = { total?: number; new?: number }

/** Throws where the service refuses; a missing count is none. */
async function previewRead<Answer extends Counts>(
  request: Promise<ServiceAnswer<Answer>>,
  itemsOf: (answer: Answer) => SourceAssetItem[],
): Promise<SourcePreview> {
  const answer = serviceAnswerOrThrow(await request)
  return { total: answer?.total ?? 0, new: answer?.new ?? 0, items: itemsOf(answer) }
}

/** One after the other, until one is refused. */
async function answersGet<Answer>(requests: (() => Promise<ServiceAnswer<Answer>>)[]): Promise<Answer[]> {
  const answers: Answer[] = []
  for (const request of requests) answers.push(serviceAnswerOrThrow(await request()))
  return answers
}

const createdText = (name: string, answer: ServiceAnswer<AssetsCreated>) => {
  const { numCreated = 0, numSkipped = 0 } = serviceAnswerOrThrow(answer) ?? {}
  return `${numCreated} ${name} asset(s) created, ${numSkipped} skipped.`
}

const api = () => ipc.apiVantor

export const assetSources: Record<AssetSourceKey, SourceOfAssets> = {
  igdb: {
    name: 'IGDB',
    isShown: () => true,
    isLinked: ({ idIgdb }) => idIgdb !== null && idIgdb !== undefined,
    preview: (gameId) => previewRead(api().gameMetadataIgdbAssetsPreview(gameId), igdbPreviewItems),
    syncAll: async (gameId) => {
      const answers = await answersGet<{ message?: string }>([
        () => api().gameMetadataIgdbSyncImages(gameId),
        () => api().gameIgdbMediaSyncScreenshots(gameId),
        () => api().gameMetadataIgdbSyncVideos(gameId),
      ])
      return answers.flatMap((answer) => answer?.message || []).join(' ') || 'IGDB assets synced.'
    },
    syncSingle: (gameId, asset) => api().gameMetadataIgdbSyncSingle(gameId, asset),
  },
  launchbox: {
    name: 'LaunchBox',
    isShown: (game) => !isPc(game),
    isLinked: (game) => !isPc(game) && isGiven(game.idLaunchBox),
    preview: (gameId, forceRefreshAssets) =>
      previewRead(api().gameMetadataLaunchBoxAssetsPreview(gameId, { forceRefreshAssets }), launchBoxPreviewItems),
    syncAll: async (gameId) => createdText('LaunchBox', await api().gameMetadataLaunchBoxAssetsCreate(gameId)),
    syncSingle: (gameId, asset) => api().gameMetadataLaunchBoxSyncSingle(gameId, asset),
  },
  ra: {
    name: 'RetroAchievements',
    isShown: (game) => !isPc(game),
    isLinked: (game) => !isPc(game) && isGiven(game.idRa),
    preview: async (gameId) => {
      const answer = serviceAnswerOrThrow(await api().gameMetadataRaAssetsPreview(gameId))
      if (answer?.unlinked) return { total: 0, new: 0, items: [] }
      return { total: answer?.total ?? 0, new: answer?.new ?? 0, items: raPreviewItems(answer) }
    },
    syncAll: async (gameId) => createdText('RetroAchievements', await api().gameMetadataRaAssetsCreate(gameId)),
    syncSingle: (gameId, asset) => api().gameMetadataRaSyncSingle(gameId, asset),
  },
  steam: {
    name: 'Steam',
    isShown: isPc,
    isLinked: (game) => isPc(game) && isGiven(game.idSteam),
    preview: (gameId) => previewRead(api().gameMetadataSteamAssetsPreview(gameId), steamPreviewItems),
    syncAll: async (gameId) => {
      const [images, screenshots, videos] = await answersGet<SteamSynced>([
        () => api().gameMetadataSteamSyncImages(gameId),
        () => api().gameMetadataSteamSyncScreenshots(gameId),
        () => api().gameMetadataSteamSyncVideos(gameId),
      ])
      return [
        `${images?.imagesCreated ?? images?.count ?? 0} Steam image(s) synced.`,
        `${screenshots?.screenshotsCreated ?? screenshots?.count ?? 0} Steam screenshot(s) synced.`,
        `${videos?.videosCreated ?? videos?.count ?? 0} Steam video(s) synced.`,
      ].join(' ')
    },
    syncSingle: (gameId, asset) => api().gameMetadataSteamSyncSingle(gameId, asset),
  },
}

interface SteamSynced {
  imagesCreated?: number
  screenshotsCreated?: number
  videosCreated?: number
  count?: number
}
