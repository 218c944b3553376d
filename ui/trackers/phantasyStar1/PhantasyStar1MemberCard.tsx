/*
 * Shows one party member: portrait, status, level, the two bars, attack, defence and the
 * experience still needed. The values come from the polled member on each render. Two things are
 * kept between renders: whether the portrait could be loaded, and the attack and defence last seen
 * in a baseline mode, against which the current ones are compared.
 */
import { useState } from 'react'
import { TrackerCard } from '../kit/TrackerPanel'
import { phantasyStar1FormatXp, phantasyStar1NextXp } from './phantasyStar1Experience'
import {
  type CharacterKey,
  type PhantasyStar1Member,
  phantasyStar1IsBaselineMode,
  phantasyStar1StatusLabel,
} from './phantasyStar1State'

interface PhantasyStar1MemberCardProps {
  character: CharacterKey
  name: string
  member: PhantasyStar1Member
  gameMode: number
  /** Of a preview, in the place of what the experience tells. */
  nextXp?: number
}

const portraitUrlOf = (character: CharacterKey) => `${ipc.trackerPicturesUrl}/phantasyStar/${character}.svg`

/** One of the party. While the player tries on armour in a shop, it tells what that changes. */
export function PhantasyStar1MemberCard({ character, name, member, gameMode, nextXp }: PhantasyStar1MemberCardProps) {
  const { status, hp, hpMax, tp, tpMax, attack, defense, level, exp } = member
  // After a failed load, the first letter of the name stands in for the picture, and the caption
  // is no longer hidden from screen readers.
  const [hasPortrait, setHasPortrait] = useState(true)
  // Follows the member in baseline modes and stands still in the others. With 20 stored and a
  // defence of 28 while trying on armour, the card shows +8.
  const [worn, setWorn] = useState({ attack, defense })
  // Set during the render, so React starts over with the new values before it shows a false
  // difference. The comparison is needed to end this: without it each render would ask for
  // another.
  if (phantasyStar1IsBaselineMode(gameMode) && (worn.attack !== attack || worn.defense !== defense))
    setWorn({ attack, defense })
  const { label, tone } = phantasyStar1StatusLabel(status)
  return (
    <TrackerCard className="phantasy-member">
      <figure data-dead={hp === 0 || undefined}>
        {hasPortrait ? (
          <img src={portraitUrlOf(character)} alt={name} draggable={false} onError={() => setHasPortrait(false)} />
        ) : (
          <span aria-hidden="true">{name[0]}</span>
        )}
        <figcaption aria-hidden={hasPortrait}>{name}</figcaption>
        {hp === 0 && <strong>DEAD</strong>}
      </figure>
      <div>
        <header>
          <span data-tone={tone}>{label}</span>
          <span>
            LV <b>{level}</b>
          </span>
        </header>
        <PhantasyStar1StatBar label="HP" kind="hp" current={hp} maximum={hpMax} />
        <PhantasyStar1StatBar label="MP" kind="mp" current={tp} maximum={tpMax} />
        <footer>
          <Stat label="ATT" value={attack} delta={attack - worn.attack} />
          <Stat label="DEF" value={defense} delta={defense - worn.defense} />
          <span>
            NEXT <b>{nextXp ?? phantasyStar1FormatXp(phantasyStar1NextXp(character, level, exp))}</b>
          </span>
        </footer>
      </div>
    </TrackerCard>
  )
}

/**
 * A loss is written with a true minus sign, so the number is negated first: −5 comes from a delta
 * of -5. With no difference, nothing is added.
 */
const Stat = ({ label, value, delta }: { label: string; value: number; delta: number }) => (
  <span>
    {label} <b>{value}</b>
    {delta !== 0 && <i data-change={delta > 0 ? 'up' : 'down'}>{delta > 0 ? `+${delta}` : `−${-delta}`}</i>}
  </span>
)

interface PhantasyStar1StatBarProps {
  label: string
  kind: 'hp' | 'mp'
  current: number
  maximum: number
}

/**
 * The bound itself isn't low: 29 of 100 HP is marked, 30 of 100 is not.
 */
const LOW = 0.3

function PhantasyStar1StatBar({ label, kind, current, maximum }: PhantasyStar1StatBarProps) {
  // A maximum of 0 has no ratio. Null then gives an empty bar without the low mark, where 0 / 0
  // would give a width of NaN%. A value above its maximum fills the bar and no more.
  const ratio = maximum > 0 ? Math.min(1, current / maximum) : null
  return (
    <div
      className="phantasy-bar"
      data-kind={kind}
      data-low={(kind === 'hp' && ratio !== null && ratio < LOW) || undefined}
    >
      <span>{label}</span>
      <div>
        <i style={{ width: `${100 * (ratio ?? 0)}%` }} />
      </div>
      <span>
        <b>{current}</b>/{maximum}
      </span>
    </div>
  )
}
