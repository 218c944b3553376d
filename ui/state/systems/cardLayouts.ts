// How wide and how high the pictures of a system are. Screens know these texts as they are, and some read the two
// numbers out of them.
import type { SystemCodeType } from '../../../common/enumerations'

interface CardLayout {
  /** Of screenshots and videos. A system that is not listed has "aspect-4/3". */
  aspectRatioScreen: 'aspect-4/3' | 'aspect-16/9'
}

const WIDE: SystemCodeType[] = [
  'DREAMCAST',
  'PC',
  'PS2',
  'PS3',
  'PS4',
  'PSP',
  'PSVITA',
  'SWITCH',
  'WII',
  'WIIU',
  'WINDOWS',
  'XBOX',
  'XBOX360',
]

export const SYSTEM_CARD_LAYOUT: Readonly<Partial<Record<SystemCodeType, CardLayout>>> = Object.fromEntries(
  WIDE.map((code) => [code, { aspectRatioScreen: 'aspect-16/9' }]),
)

/** Of a game's cover. */
export const DEFAULT_CARD_ASPECT_RATIO = 'aspect-5/7'

export const cardAspectRatioForSystem = (systemCode: string) =>
  systemCode === 'PC' ? 'aspect-2/3' : DEFAULT_CARD_ASPECT_RATIO
