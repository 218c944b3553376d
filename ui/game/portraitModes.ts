/** How the service draws a cover anew, in the order of the tabs. */
export const PORTRAIT_MODES = [
  {
    key: 'edit',
    label: 'Fast edit',
    sourceLabel: 'Original',
    placeholder: 'Enhance colors and contrast while preserving composition, framing, and subject.',
  },
  {
    key: 'reference',
    label: 'Slow edit',
    sourceLabel: 'Reference',
    placeholder: 'a detailed high-quality illustration of this subject, clean lines, vibrant colors, game art style',
  },
  {
    key: 'openai',
    label: 'Premium',
    sourceLabel: 'Reference',
    placeholder: 'a high-quality game cover illustration, clean digital art, vibrant colors, detailed shading',
  },
] as const

export type AiPortraitMode = (typeof PORTRAIT_MODES)[number]['key']

export interface AiPortraitRequest {
  mode: AiPortraitMode
  prompt: string
  seed: number
  n: 1
  /** The address of the picture to start from. */
  sourceImage: string
  sourceAssetId?: string
  openaiModel?: string
  latentWidth?: number
  latentHeight?: number
}

/** What only the mode "openai" is told. */
export const PREMIUM_OPTIONS = { openaiModel: 'gpt-image-1-mini', latentWidth: 1024, latentHeight: 1536 }
