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
  assetTypeName?: string
  videoId?: string
  title?: string
  videoUrl?: Url
  imageTypeName?: string
  regionName?: string
  imageFileName?: string
  fullGameImageFileName?: string
  sourceAssetType?: string
  label?: string
  width?: number
  height?: number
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
  resultUrl?: Url
  errorMessage?: string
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
  doorColor?: string
  regions: { id: Id; regionKey?: string; label: string; sortOrder?: number }[]
  cells: DynamicBezelMapCell[]
}

export interface DynamicBezelMapCell {
  col: number
  row: number
  regionId?: Id
  specialLabel?: string
  doorUp?: Flag
  doorRight?: Flag
  doorDown?: Flag
  doorLeft?: Flag
  doorUpColor?: string
  doorRightColor?: string
  doorDownColor?: string
  doorLeftColor?: string
}
