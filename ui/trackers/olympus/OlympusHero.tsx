/*
 * Shows the hero's card from one decoded state: the region, a bar of stamina cells and four chips
 * for what he collects. Nothing is kept here, so each render follows from the state passed in.
 * Ownership of the shield and the pitcher is read by position, with the positions worked out once
 * from the item tables.
 */
import { clampRound } from '../kit/flagBits'
import { PixelSprite } from '../kit/PixelSprite'
import { TrackerCard } from '../kit/TrackerPanel'
import { type OlympusPalette, olympusShades, olympusSprites } from './olympusSprites'
import type { OlympusState } from './olympusState'
import { OLYMPUS_EQUIPMENT, OLYMPUS_SACRED_ITEMS } from './olympusTables'

/**
 * The bar has 16 cells whatever the cap is. Those past the cap are marked as beyond it and not
 * left out.
 */
const STAMINA_CELLS = Array.from({ length: 16 }, (_, cell) => cell)
/**
 * Found by sprite name, so the table may be reordered. If the name were gone, the index would be
 * -1, the lookup undefined, and the shield would count as not owned.
 */
const SALAMANDER = OLYMPUS_EQUIPMENT.findIndex(({ sprite }) => sprite === 'fshield')
const PITCHER = OLYMPUS_SACRED_ITEMS.findIndex(({ sprite }) => sprite === 'pitcher')
/**
 * The three limits are only printed after the slash. The counts themselves are not held to them.
 */
const OLIVES_MAX = 99
const SKINS_MAX = 20
const AMBROSIA_MAX = 5

/** Orpheus himself: his stamina, and what he collects. */
export function OlympusHero({ state }: { state: OlympusState }) {
  // The cap comes first because the life is then limited by it. With a life of 3 and a cap of 4,
  // cells 0 to 2 are full, cell 3 is empty and cells 4 to 15 lie beyond.
  const cap = clampRound(state.lifeCap, 1, STAMINA_CELLS.length)
  const life = clampRound(state.life, 0, cap)
  // Once the shield is owned, its chip stops counting skins: it reads 'Done' and is not dimmed,
  // even at 0 skins.
  const hasShield = state.equipment[SALAMANDER] === true
  const hasPitcher = state.sacred[PITCHER] === true
  const { olives, skins, ambrosia, nectarFull } = state
  return (
    <TrackerCard className="olympus-hero">
      <header className="flex items-start justify-between gap-3">
        <div>
          <h2>Orpheus</h2>
          <p>The Battle of Olympus</p>
        </div>
        <div className="text-right">
          <p>Region</p>
          <strong>{state.region}</strong>
        </div>
      </header>
      <div className="flex items-baseline justify-between">
        <span className="olympus-label">Stamina</span>
        <span className="tabular-nums">
          {life} / {cap}
        </span>
      </div>
      <div className="olympus-stamina">
        {STAMINA_CELLS.map((cell) => (
          <i key={cell} data-cell={cell >= cap ? 'beyond' : cell < life ? 'full' : 'empty'} />
        ))}
      </div>
      <div className="olympus-chips">
        <Chip sprite="olive" palette="olive" value={`${olives} / ${OLIVES_MAX}`} label="Olives" />
        <Chip
          sprite="skin"
          palette="red"
          value={hasShield ? 'Done' : `${skins} / ${SKINS_MAX}`}
          label={hasShield ? 'Shield' : 'Skins'}
          isDimmed={!hasShield && skins === 0}
          isDone={hasShield}
        />
        <Chip
          sprite="cup"
          palette="gold"
          value={`${ambrosia} / ${AMBROSIA_MAX}`}
          label="Ambrosia"
          isDimmed={ambrosia === 0}
        />
        <Chip
          sprite="pitcher"
          palette="orange"
          value={!hasPitcher ? '—' : nectarFull ? 'Full' : 'Empty'}
          label="Nectar"
          isDimmed={!nectarFull}
        />
      </div>
    </TrackerCard>
  )
}

interface ChipProps {
  sprite: string
  palette: OlympusPalette
  value: string
  label: string
  isDimmed?: boolean
  isDone?: boolean
}

/**
 * React leaves out an attribute whose value is undefined but would write a false data attribute as
 * the text "false". The `|| undefined` therefore lets a style test for mere presence.
 */
const Chip = ({ sprite, palette, value, label, isDimmed, isDone }: ChipProps) => (
  <div className="olympus-chip" data-dimmed={isDimmed || undefined} data-done={isDone || undefined}>
    <PixelSprite set={olympusSprites} name={sprite} size={24} shades={olympusShades[palette]} />
    <div>
      <strong>{value}</strong>
      <p>{label}</p>
    </div>
  </div>
)
