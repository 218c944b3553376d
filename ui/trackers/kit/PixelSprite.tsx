import { type SpritePalette, type SpriteSet, spriteUrl } from './letterSprite'

interface PixelSpriteProps extends SpritePalette {
  set: SpriteSet
  name: string
  /** In pixels. From 32 on, the larger drawing is taken where there is one. */
  size: number
  className?: string
}

/** The small picture of an item. Whoever shows it also names the item. */
export function PixelSprite({ set, name, size, shades, colours, className = '' }: PixelSpriteProps) {
  const url = spriteUrl(set, name, size, { shades, colours })
  return url && <img src={url} width={size} height={size} alt="" draggable={false} className={className} />
}
