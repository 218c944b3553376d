/*
 * Draws the tracked game state as four cards: life and gold, equipment, demons with their
 * crystals, and rings. The cards hold no state of their own; each is worked out afresh from the
 * state it is handed. Equipment, demons and crystals are flags read by position in the static
 * tables, so the order of the tables and that of the state's arrays have to agree. Tiles, panels
 * and pictures come from shared components, while the groups, tiers and pip states are decided
 * here.
 */
import type { ReactNode } from 'react'
import { MapShortcutBadge } from '../kit/map/MapShortcutBadge'
import { ItemTile, TrackerCard, TrackerTiles } from '../kit/TrackerPanel'
import { GolvelliusSprite } from './GolvelliusSprite'
import type { GolvelliusState } from './golvelliusState'
import {
  BIBLES_MAX,
  CRYSTALS_MAX,
  GOLVELLIUS_BOSSES,
  GOLVELLIUS_EQUIPMENT,
  LIFE_MAX,
  POTIONS_MAX,
  RINGS_MAX,
} from './golvelliusTables'

interface CardProps {
  state: GolvelliusState
}

/**
 * The row is drawn at full length whatever the cap is. With life 4 and cap 5, pips 0 to 3 are
 * full, pip 4 is empty, and the ones after it are marked as beyond the cap.
 */
const PIPS = Array.from({ length: LIFE_MAX }, (_, pip) => pip)

/** How many of the seven pips are filled, and how many there are at all. */
export function golvelliusLifePips(life: number, lifeCap: number): { filled: number; cap: number } {
  // Without a known cap the present life serves as its own cap, so 3 of 0 gives three full pips
  // out of three. A cap above the length of the row is scaled down instead: 7 of 14 is 3.5 pips,
  // rounded to 4.
  const left = Math.max(0, life)
  const all = lifeCap > 0 ? lifeCap : left
  if (all <= PIPS.length) return { filled: Math.min(left, all), cap: all }
  return { filled: Math.round((PIPS.length * left) / all), cap: PIPS.length }
}

/**
 * The fixed locale keeps the comma grouping, as in 11,000, whatever language the system uses.
 */
const gold = (amount: number) => Math.max(0, amount).toLocaleString('en-US')

/** Kelesis herself: where she is, and what she has left. */
export function GolvelliusHeaderCard({ state, hasMap }: CardProps & { hasMap: boolean }) {
  const { life, lifeCap } = state
  const { filled, cap } = golvelliusLifePips(life, lifeCap)
  // At least 1, because the width of the gold bar divides by it. 250 gold under a cap of 1000
  // fills 25%, and gold above the cap stops at 100%.
  const goldCap = Math.max(1, state.goldCap)
  return (
    <TrackerCard className="golvellius-hero">
      <header>
        <div>
          <h2>Kelesis</h2>
          <p>Valley of Doom</p>
        </div>
        <div>
          <p>Area {hasMap && <MapShortcutBadge inline label="Overworld map" />}</p>
          <strong>{state.area}</strong>
        </div>
      </header>
      <div className="golvellius-life">
        <GolvelliusSprite name="heart" palette="rose" size={18} />
        <b>LIFE</b>
        <span className="golvellius-pips">
          {PIPS.map((pip) => (
            <i key={pip} data-pip={pip < filled ? 'full' : pip >= cap ? 'beyond' : undefined} />
          ))}
        </span>
        <span>
          {life} / {lifeCap}
        </span>
      </div>
      <div className="golvellius-counters">
        <Counter
          picture={<GolvelliusSprite name="potion" palette="cherry" size={24} />}
          value={`${state.potions} / ${POTIONS_MAX}`}
          label="Life Potions"
        />
        <Counter
          picture={<GolvelliusSprite name="bible" palette="scarlet" size={24} />}
          value={`${state.bibles} / ${BIBLES_MAX}`}
          label="Bibles"
        />
      </div>
      <div className="golvellius-gold">
        <GolvelliusSprite name="coin" size={26} />
        <strong>{gold(state.gold)}</strong>
        <div>
          <span>
            <i style={{ width: `${Math.min(100, (100 * state.gold) / goldCap)}%` }} />
          </span>
          Cap {gold(goldCap)}
        </div>
      </div>
    </TrackerCard>
  )
}

const Counter = ({ picture, value, label }: { picture: ReactNode; value: string; label: string }) => (
  <div>
    {picture}
    <p>
      <b>{value}</b>
      {label}
    </p>
  </div>
)

/**
 * The id is the position in the full table, which is also the index into the state's equipment. It
 * has to be taken before the rows are split into groups, since filtering would shift the
 * positions.
 */
const rows = GOLVELLIUS_EQUIPMENT.map((item, id) => ({ ...item, id }))
/**
 * Each group keeps the order of the table, and the card reads that order as the steps of an
 * upgrade, from first to best.
 */
const upgrades = (['sw', 'sh', 'bt'] as const).map((group) => rows.filter((item) => item.group === group))
const accessories = rows.filter(({ group }) => group === 'ac')

export const GolvelliusEquipmentCard = ({ state: { equipment } }: CardProps) => (
  <TrackerCard
    title="Equipment"
    aside={
      <>
        <b>{equipment.filter(Boolean).length}</b> / {rows.length} owned
      </>
    }
  >
    <TrackerTiles columns={3}>
      {upgrades.map((members) => {
        // The last owned member counts as the current step, and every one before it is ticked as
        // well, even if its own flag is not set. With nothing owned this is -1, so no member is
        // ticked.
        const best = members.findLastIndex(({ id }) => equipment[id])
        // Falls back to the first member, so that a group with nothing owned still has a picture
        // to show. The group itself must not be empty.
        const { name, shortName, sprite, palette } = members[Math.max(0, best)]!
        return (
          <ItemTile
            key={members[0]!.name}
            name={members.map((member, at) => `${member.name}${at <= best ? ' ✓' : ''}`).join(' → ')}
            short={best < 0 ? 'None' : shortName}
            isOwned={best >= 0}
            picture={
              <>
                <GolvelliusSprite key={name} name={sprite} palette={palette} size={32} />
                <span className="golvellius-pips">
                  {members.map((member, at) => (
                    <i key={member.name} data-pip={at <= best ? 'full' : undefined} />
                  ))}
                </span>
              </>
            }
          />
        )
      })}
    </TrackerTiles>
    <TrackerTiles columns={6}>
      {accessories.map(({ id, name, shortName, sprite, palette, priceLabel }) => (
        <ItemTile
          key={id}
          name={`${name} — ${priceLabel}`}
          short={shortName}
          isOwned={equipment[id] === true}
          picture={<GolvelliusSprite name={sprite} palette={palette} size={32} />}
        />
      ))}
    </TrackerTiles>
  </TrackerCard>
)

/**
 * A boss's position in the table picks its demon flag and its crystal flag alike. Bosses from
 * CRYSTALS_MAX on have no crystal to show.
 */
export function GolvelliusDemonsCard({ state: { demons, crystals, crystalOwned } }: CardProps) {
  // The first demon still standing in table order, or -1 when all are beaten, which matches no
  // tile. The marks below turn false into undefined because React would write a data attribute as
  // the text "false" instead of leaving it out.
  const next = demons.indexOf(false)
  return (
    <TrackerCard
      title="Demons & Crystals"
      className="golvellius-demons"
      aside={
        <>
          <b>{crystals}</b> / {CRYSTALS_MAX} crystals
        </>
      }
    >
      <TrackerTiles columns={4}>
        {GOLVELLIUS_BOSSES.map(({ name, area, sprite }, boss) => (
          <div key={name} data-next={boss === next || undefined}>
            <ItemTile
              name={`${name} · ${area}`}
              short={name}
              isOwned={demons[boss] === true}
              picture={
                <>
                  <GolvelliusSprite name={sprite} size={64} />
                  {boss < CRYSTALS_MAX && (
                    <span className="golvellius-crystal" title="Crystal" data-held={crystalOwned[boss] || undefined}>
                      <GolvelliusSprite name="crystal" palette="azure" size={16} />
                    </span>
                  )}
                </>
              }
            />
          </div>
        ))}
      </TrackerTiles>
    </TrackerCard>
  )
}

const RINGS = Array.from({ length: RINGS_MAX }, (_, ring) => ring)
/**
 * Keyed by what stateOf returns, so a further ring state needs its text here.
 */
const RING_TEXTS = { delivered: 'delivered', carried: 'carry to a Wise Woman', missing: 'not received' }

export function GolvelliusRingsCard({ state: { ringsHeld, ringsDelivered } }: CardProps) {
  // Rings are not told apart in the state, just counted, so the row is filled from the left:
  // delivered first, then carried. With one delivered and one held, ring 0 is delivered, ring 1 is
  // carried and the rest are missing.
  const stateOf = (ring: number) =>
    ring < ringsDelivered ? 'delivered' : ring < ringsDelivered + ringsHeld ? 'carried' : 'missing'
  return (
    <TrackerCard className="golvellius-rings">
      <div>
        <h3>Wise Woman's Rings</h3>
        <p>{ringsHeld > 0 ? `Carrying ${ringsHeld} of ${RINGS_MAX}` : 'None carried'}</p>
      </div>
      {RINGS.map((ring) => (
        <span key={ring} title={`Ring ${ring + 1} — ${RING_TEXTS[stateOf(ring)]}`} data-ring={stateOf(ring)}>
          <GolvelliusSprite name="ring" palette="leaf" size={22} />
        </span>
      ))}
    </TrackerCard>
  )
}
