/*
 * Shows the spells as tiles, with a line on the chosen one and the pad hints for cycling and
 * casting. It keeps no state: the chosen spell and the handlers come from useSpellCasterSpells
 * through the props, and the energy from the tracker's decoded state. A press goes to a handler,
 * and the card changes when new props arrive.
 */
import { GamepadButton } from '../../input/inputConfig'
import { PixelSprite } from '../kit/PixelSprite'
import { ItemTile, SwitchHint, TrackerCard, TrackerTiles } from '../kit/TrackerPanel'
import { spellCasterSprites } from './spellCasterSprites'
import { SPELLCASTER_SPELLS } from './spellCasterTables'
import type { useSpellCasterSpells } from './useSpellCasterSpells'

const SPELL_SIZE = 48

/**
 * Takes in the hook's whole result, so the tracker can spread it. What is not named in the
 * parameters stays in `card`.
 */
interface SpellCasterSpellCardProps extends ReturnType<typeof useSpellCasterSpells> {
  energy: number
  canChoose: boolean
  /**
   * Apart from `canChoose`, because a spell may be chosen in scenes where it cannot be cast.
   */
  canCast: boolean
  /** Why the player cannot choose a spell here. */
  lockedText: string | null
}

/** Every spell with its cost. The player chooses and casts them here, or with his pad's buttons. */
export function SpellCasterSpellCard({
  energy,
  selectedSpell,
  canChoose,
  canCast,
  ...card
}: SpellCasterSpellCardProps) {
  const keys = (
    <span className="spell-keys">
      <SwitchHint
        button={GamepadButton.L1}
        label="Previous spell"
        text=""
        disabled={!canChoose}
        onPress={() => card.cycleSpell(-1)}
      />
      cycle
      <SwitchHint
        button={GamepadButton.R1}
        label="Next spell"
        text=""
        disabled={!canChoose}
        onPress={() => card.cycleSpell()}
      />
      <SwitchHint
        button={GamepadButton.Y}
        label="Cast selected spell"
        text="cast"
        disabled={!canCast}
        onPress={card.castSpell}
      />
    </span>
  )
  return (
    <TrackerCard title="Spell" aside={keys}>
      <SpellLine energy={energy} selectedSpell={selectedSpell} />
      <TrackerTiles columns={4}>
        {SPELLCASTER_SPELLS.map(({ id, name, hint, sprite, cost, shades }) => (
          <ItemTile
            key={id}
            name={`${name} — ${hint}`}
            short={name}
            text={String(cost)}
            isOwned
            isSelected={id === selectedSpell}
            isTooDear={energy < cost}
            lockedText={card.lockedText}
            onSelect={() => card.selectSpell(id)}
            picture={<PixelSprite set={spellCasterSprites} name={sprite} size={SPELL_SIZE} shades={shades} />}
          />
        ))}
      </TrackerTiles>
    </TrackerCard>
  )
}

/** What the chosen spell does, and how often the energy is enough for it. */
function SpellLine({ energy, selectedSpell }: { energy: number; selectedSpell: number }) {
  // Finds nothing for 0, which stands for no spell; the line then shows the plain energy.
  const spell = SPELLCASTER_SPELLS.find(({ id }) => id === selectedSpell)
  // Whole casts only: 25 energy at a cost of 30 gives 0, and the line says "Need 5 more".
  const casts = spell ? Math.floor(energy / spell.cost) : 0
  const rest = !spell
    ? `ENGY ${energy}`
    : casts > 0
      ? `${casts} cast${casts === 1 ? '' : 's'} left`
      : `Need ${spell.cost - energy} more`
  // Without a spell `casts` is 0 too, so `spell` is tested first. Undefined leaves the attribute
  // out, where false would be written as "false".
  return (
    <p className="spell-line" data-too-dear={(spell && casts === 0) || undefined}>
      <strong>{spell?.name ?? 'No spell'}</strong>
      <span>{spell?.hint ?? 'Ki shots only'}</span>
      <span>{rest}</span>
    </p>
  )
}
