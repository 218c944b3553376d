/*
 * Shows the drawings of the game trackers side by side, so a changed sprite or colour can be seen
 * at once. One table joins each game's sprite set with colours gathered from the trackers' own
 * tables, and the component walks through it: names from the small and large sets are merged
 * without duplicates, each name is given its colours, and the same drawing is painted in three
 * sizes. It keeps no state; all of it is worked out from the imported tables.
 */
import { GOLVELLIUS_MAP_LEGEND } from '../trackers/golvellius/golvelliusPlaces'
import { golvelliusPalette, golvelliusSprites } from '../trackers/golvellius/golvelliusSprites'
import { GOLVELLIUS_EQUIPMENT } from '../trackers/golvellius/golvelliusTables'
import type { Shades, SpritePalette, SpriteSet } from '../trackers/kit/letterSprite'
import { PixelSprite } from '../trackers/kit/PixelSprite'
import { metalGearShades, metalGearSprites } from '../trackers/metalGear/metalGearSprites'
import { metroidSprites } from '../trackers/metroid/metroidSprites'
import { METROID_EQUIPMENT, metroidShades } from '../trackers/metroid/metroidTables'
import { olympusShades, olympusSprites } from '../trackers/olympus/olympusSprites'
import { OLYMPUS_EQUIPMENT, OLYMPUS_SACRED_ITEMS, OLYMPUS_WEAPONS } from '../trackers/olympus/olympusTables'
import { rygarSprites } from '../trackers/rygar/rygarSprites'
import { MARKER_KINDS } from '../trackers/zelda/hyrulePlaces'
import { zeldaSprites } from '../trackers/zelda/zeldaSprites'
import { ZELDA_B_ITEMS, ZELDA_EQUIPMENT } from '../trackers/zelda/zeldaTables'
import { Group } from './Group'

interface Drawings {
  game: string
  set: SpriteSet
  /** By drawing. A drawing that is not in it is shown in the first one's shades. */
  shades: Readonly<Record<string, Shades | undefined>>
  /** In the place of the shades. */
  palettes?: Readonly<Record<string, SpritePalette>>
}

const olympusItems = [...OLYMPUS_WEAPONS, ...OLYMPUS_SACRED_ITEMS, ...OLYMPUS_EQUIPMENT]
/**
 * Pairs of sprite name and shades for Object.fromEntries. A tier without a sprite of its own uses
 * that of its item. When a name comes up more than once the last pair wins, so items and equipment
 * take precedence over markers.
 */
const zeldaDrawings = [
  ...Object.values(MARKER_KINDS).map(({ sprite, shades }) => [sprite, shades] as const),
  ...[...ZELDA_B_ITEMS, ...ZELDA_EQUIPMENT].flatMap(({ sprite, tiers }) =>
    tiers.map((tier) => [tier.sprite ?? sprite, tier.shades] as const),
  ),
]

/**
 * Where colours come from several sources, the later ones win: in Metroid the equipment's shades
 * replace general ones of the same name, and in Golvellius each small sprite first gets the 'rose'
 * palette, which the legend and the equipment then replace for the sprites they name.
 */
const GAMES: readonly Drawings[] = [
  {
    game: 'The Battle of Olympus',
    set: olympusSprites,
    shades: Object.fromEntries(olympusItems.map(({ sprite, palette }) => [sprite, olympusShades[palette]])),
  },
  { game: 'Rygar', set: rygarSprites, shades: {} },
  {
    game: 'Metroid',
    set: metroidSprites,
    shades: {
      etank: metroidShades.energy,
      ...metroidShades,
      ...Object.fromEntries(METROID_EQUIPMENT.map(({ sprite, shades }) => [sprite, shades])),
    },
  },
  { game: 'The Legend of Zelda', set: zeldaSprites, shades: Object.fromEntries(zeldaDrawings) },
  {
    game: 'Metal Gear',
    set: metalGearSprites,
    shades: Object.fromEntries(Object.keys(metalGearSprites.small).map((name) => [name, metalGearShades(name)])),
  },
  {
    game: 'Golvellius',
    set: golvelliusSprites,
    shades: {},
    palettes: Object.fromEntries([
      ...Object.keys(golvelliusSprites.small).map((name) => [name, golvelliusPalette(name, 'rose')]),
      ...[...GOLVELLIUS_MAP_LEGEND, ...GOLVELLIUS_EQUIPMENT].map(({ sprite, palette }) => [
        sprite,
        golvelliusPalette(sprite, palette),
      ]),
    ]),
  },
]

/** All drawings of the trackers: large, in their real size, and greyed as what the player does not have. */
export const TrackerDrawings = () =>
  GAMES.map(({ game, set, shades, palettes }) => (
    <Group key={game} title={`Drawings: ${game}`} className="w-full">
      <div className="flex flex-wrap gap-5 [&_img]:[image-rendering:pixelated]">
        {[...new Set([...Object.keys(set.small), ...Object.keys(set.large ?? {})])].map((name) => {
          // A palette, if the game has one for the name, replaces the shades altogether. For a
          // game with neither, such as Rygar with its empty record, shades ends up undefined and
          // the colours are left to PixelSprite.
          const palette = palettes?.[name] ?? { shades: shades[name] ?? Object.values(shades)[0] }
          const drawing = { set, name, ...palette }
          return (
            <figure key={name} className="w-28 text-center text-hint text-micro">
              <div className="flex items-end gap-1.5">
                <PixelSprite {...drawing} size={72} />
                <PixelSprite {...drawing} size={32} />
              </div>
              <figcaption className="flex items-center justify-between">
                {name} <PixelSprite {...drawing} size={24} className="opacity-30 grayscale" />
              </figcaption>
            </figure>
          )
        })}
      </div>
    </Group>
  ))
