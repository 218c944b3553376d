import type { Flag, Id, Url } from './basics'

// A picture or video of an outside catalogue that could be added to a game. Which of the optional
// members are there depends on the catalogue.
export interface AssetPreview {
  // "video" for trailers.
  assetType: string
  sourceUrl: Url
  thumbUrl: Url
  // False once the game has it.
  isNew: boolean
  assetTypeName?: string | null
  videoId?: string | null
  title?: string | null
  videoUrl?: Url | null
  imageTypeName?: string | null
  regionName?: string | null
  imageFileName?: string | null
  fullGameImageFileName?: string | null
  sourceAssetType?: string | null
  label?: string | null
  width?: number | null
  height?: number | null
}

export interface SteamGridImage {
  id: number
  url: Url
  thumb: Url
  width: number
  height: number
  tags: string[]
  style: string | string[]
}

export interface AiJob {
  id: Id
  status: 'PENDING' | 'PROCESSING' | 'COMPLETED' | 'FAILED'
  resultUrl?: Url | null
  errorMessage?: string | null
}

// A map that the trackers draw beside the game.
export interface DynamicBezelMap {
  id: Id
  gridCols: number
  gridRows: number
  cellWidth: number
  cellHeight: number
  offsetX: number
  offsetY: number
  sourceImageUrl: Url
  sourceImageWidth: number
  sourceImageHeight: number
  doorColor?: string | null
  regions: { id: Id; regionKey?: string | null; label: string; sortOrder?: number | null }[]
  cells: DynamicBezelMapCell[]
}

export interface DynamicBezelMapCell {
  col: number
  row: number
  regionId?: Id | null
  specialLabel?: string | null
  doorUp?: Flag
  doorRight?: Flag
  doorDown?: Flag
  doorLeft?: Flag
  doorUpColor?: string | null
  doorRightColor?: string | null
  doorDownColor?: string | null
  doorLeftColor?: string | null
}
