import { PixelSprite } from '../kit/PixelSprite'
import { type GolvelliusPaletteName, golvelliusPalette, golvelliusSprites } from './golvelliusSprites'

interface GolvelliusSpriteProps {
  name: string
  /** In pixels. From 32 on, the larger drawing is taken where there is one. */
  size: number
  /** Portraits and the coin have colours of their own. */
  palette?: GolvelliusPaletteName
}

export const GolvelliusSprite = ({ name, size, palette }: GolvelliusSpriteProps) => (
  <PixelSprite set={golvelliusSprites} name={name} size={size} {...golvelliusPalette(name, palette)} />
)
