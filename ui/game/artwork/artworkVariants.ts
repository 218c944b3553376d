import type { UserAssetKind } from '../../../common/channel'
import { AssetType } from '../../../common/enumerations'
import type { SteamGridImage } from '../../../common/records'
import type { ServiceAnswer } from '../../../common/serviceAnswer'

export type ArtworkVariant = 'cover' | 'logo' | 'background'

interface ArtworkSlot {
  /** The name of the slot, as it stands in the middle of a sentence. */
  noun: string
  field: 'urlFrontCoverPortrait' | 'urlLogo' | 'urlBackground'
  assetKind: UserAssetKind
  /** The types of catalogue assets that fit into the slot. */
  types: AssetType[]
  aspect: string
  /** The least width of a card, in rem, among the pictures of the catalogue and among those of SteamGridDB. */
  cardWidths: { vantor: number; steam: number }
  /** In rem, so that the page does not jump while SteamGridDB's pictures load. */
  steamMinHeight: number
  steamImagesGet: (steamGridDbGameId: number) => Promise<ServiceAnswer<SteamGridImage[]>>
}

export const artworkSlots: Record<ArtworkVariant, ArtworkSlot> = {
  cover: {
    noun: 'front cover',
    field: 'urlFrontCoverPortrait',
    assetKind: 'frontCoverPortrait',
    types: [
      AssetType.FRONT_COVER,
      AssetType.FRONT_COVER_FANART,
      AssetType.FRONT_COVER_RECONSTRUCTED,
      AssetType.FRONT_COVER_PORTRAIT,
    ],
    aspect: '5/7',
    cardWidths: { vantor: 10.5, steam: 10.5 },
    steamMinHeight: 24,
    steamImagesGet: (id) => ipc.apiVantor.steamGridDbGameGrids(id, undefined, true),
  },
  logo: {
    noun: 'logo',
    field: 'urlLogo',
    assetKind: 'logo',
    types: [AssetType.LOGO],
    aspect: '1/1',
    cardWidths: { vantor: 10, steam: 12 },
    steamMinHeight: 20,
    steamImagesGet: (id) => ipc.apiVantor.steamGridDbGameLogos(id),
  },
  background: {
    noun: 'background',
    field: 'urlBackground',
    assetKind: 'background',
    types: [AssetType.BACKGROUND, AssetType.BACKGROUND_FANART, AssetType.HERO],
    aspect: '16/9',
    cardWidths: { vantor: 12, steam: 14 },
    steamMinHeight: 18,
    steamImagesGet: (id) => ipc.apiVantor.steamGridDbGameHeroes(id),
  },
}

export const nounCapitalised = (variant: ArtworkVariant): string => {
  const { noun } = artworkSlots[variant]
  return noun.charAt(0).toUpperCase() + noun.slice(1)
}
