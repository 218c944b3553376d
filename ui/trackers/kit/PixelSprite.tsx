import { type Shades, type SpriteSet, spriteUrl } from './letterSprite'

interface PixelSpriteProps {
  set: SpriteSet
  name: string
  /** In pixels. From 32 on, the larger drawing is taken where there is one. */
  size: number
  shades?: Shades
  className?: string
}

/** The small picture of an item. Whoever shows it also names the item. */
export function PixelSprite({ set, name, size, shades, className = '' }: PixelSpriteProps) {
  const url = spriteUrl(set, name, size, shades)
  return url && <img src={url} width={size} height={size} alt="" draggable={false} className={className} />
}
