/*
 * Shows the game's memory as a panel of cards, or a fallback panel while there is no state. The
 * view hook supplies the decoded state, from the emulator or the preview; the clock minute derived
 * from it is smoothed once and shared by sky, card colour and clock card, so they move together.
 * Relics and sub-weapons can also be switched from here: the buttons on the cards and the
 * controller actions call the same two functions, which write the chosen place through
 * useMemoryChoice.
 */
import './cv2.css'
import { type ReactNode, useState } from 'react'
import { GamepadButton } from '../../input/inputConfig'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import { cycleNextId } from '../kit/cycleNextId'
import { packedDecimalRead } from '../kit/flagBits'
import { ItemTile, SwitchHint, TrackerCard, TrackerPanel, TrackerTiles } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useMemoryChoice } from '../kit/useMemoryChoice'
import { useTrackerActions } from '../kit/useTrackerInput'
import { useTrackerView } from '../kit/useTrackerView'
import { Cv2ClockCard } from './Cv2ClockCard'
import { Cv2Sky } from './Cv2Sky'
import { cardColour, minuteWrap } from './cv2Clock'
import {
  CV2_RELICS,
  CV2_SUB_WEAPONS,
  CV2_WHIPS,
  type Cv2State,
  cv2Crystal,
  cv2Decode,
  cv2IsPlaying,
  cv2PreviewState,
  EQUIPPED_ITEM,
  EQUIPPED_SUB_WEAPON,
  isPlaceOwned,
  placesOwned,
} from './cv2State'
import { useSmoothedClockMinutes } from './useSmoothedClockMinutes'

const TRACKER_KEY = 'castlevania2'
/**
 * A progress of 62 gives level 4, 713 hearts, the Morning Star, the first three relics and the red
 * crystal.
 */
const PREVIEW_PROGRESS = 62

/**
 * Replaces the hour and minute of the state when the bezel extensions carry it. The day count
 * still comes from the state.
 */
interface ClockPreview {
  hour: number
  minute: number
}

/** Follows Castlevania II: what Simon carries, under the sky of his own day. */
export function Cv2Tracker(props: TrackerViewProps) {
  const view = useTrackerView({
    props,
    decoder: cv2Decode,
    isPlausible: cv2IsPlaying,
    preview: () => cv2PreviewState(previewProgress(props, TRACKER_KEY, PREVIEW_PROGRESS)),
  })
  // The state is null until there is something to show, so the hooks below have to cope without
  // it.
  const { state, lockedText } = view
  // The tiles take their selection from this choice and not from the state, so that they agree
  // with what the cycling starts from.
  const choice = useItemCycle(view)
  // A value that is not known counts as 0 here, so the clock falls back to midnight instead of
  // NaN. Stats has a variant that keeps null.
  const decimal = (value: number | null | undefined) => packedDecimalRead(value ?? 0)
  const clock = props.bezelExtensions?.[TRACKER_KEY]?.clockPreview as ClockPreview | undefined
  // Hours and minutes are packed decimal: 0x23 and 0x29 are 23:29, so minute 1409. The wrap brings
  // a preview of 24:00 back to 0, as the sky's tables cover a single day.
  const minute = useSmoothedClockMinutes(
    minuteWrap(clock ? 60 * clock.hour + clock.minute : 60 * decimal(state?.timeHours) + decimal(state?.timeMinutes)),
  )
  // This return has to stay below the hooks, because React needs them called in the same order on
  // every render, with a state or without.
  if (!state) return <BezelFallbackPanel {...props} />

  return (
    <TrackerPanel
      marker="cv2-bezel"
      background={<Cv2Sky minute={minute} />}
      style={{ '--tracker-card': cardColour(minute) }}
    >
      <Cv2ClockCard minute={minute} days={state.timeDays === null ? null : decimal(state.timeDays)} />
      <Stats state={state} />
      <Gear state={state} />
      <TrackerCard
        title="Dracula's relics"
        aside={
          <SwitchHint
            button={GamepadButton.L1}
            label="Cycle relics"
            text=""
            disabled={!view.canChoose}
            onPress={choice.cycleRelic}
          />
        }
      >
        <TrackerTiles columns={5}>
          {CV2_RELICS.map(({ name, effect }, at) => (
            <ItemTile
              key={name}
              name={`${name} — ${effect}`}
              short={name}
              text={effect}
              isOwned={isPlaceOwned(state.bodyParts, at + 1)}
              isSelected={choice.equippedItem === at + 1}
              lockedText={lockedText}
              picture={<Cv2ItemPicture item={name} />}
            />
          ))}
        </TrackerTiles>
      </TrackerCard>
      <TrackerCard
        title="Sub-weapons"
        aside={
          <SwitchHint
            button={GamepadButton.R1}
            label="Cycle sub-weapons"
            text=""
            disabled={!view.canChoose}
            onPress={choice.cycleSubWeapon}
          />
        }
      >
        <TrackerTiles columns={4}>
          {CV2_SUB_WEAPONS.map(({ name }, at) => (
            <ItemTile
              key={name}
              name={name}
              short={name}
              isOwned={isPlaceOwned(state.subWeapons, at + 1)}
              isSelected={choice.equippedSubWeapon === at + 1}
              lockedText={lockedText}
              picture={<Cv2ItemPicture item={name} />}
            />
          ))}
        </TrackerTiles>
        <TrackerTiles columns={2}>
          <Consumable name="Laurels" count={state.laurels ?? 0} />
          <Consumable name="Garlic" count={state.garlic ?? 0} />
        </TrackerTiles>
      </TrackerCard>
    </TrackerPanel>
  )
}

/** L1 goes to the next relic, R1 to the next sub-weapon. */
function useItemCycle({ state, emulator, canChoose }: ReturnType<typeof useTrackerView<Cv2State>>) {
  // Holds a place counted from 1, as do the tiles' `at + 1`; 0 matches no tile. The crystal's
  // place, 6, matches none of the five relics either.
  const [equippedItem, itemSet] = useMemoryChoice({
    emulator,
    address: EQUIPPED_ITEM,
    polled: state?.equippedItem ?? 0,
  })
  const [equippedSubWeapon, subWeaponSet] = useMemoryChoice({
    emulator,
    address: EQUIPPED_SUB_WEAPON,
    polled: state?.equippedSubWeapon ?? 0,
  })
  // Builds the handler for one row of items. The places are those owned at this render, so a
  // handler is only as fresh as the last state.
  const cycle = (places: number[], current: number, set: (place: number) => void) => () => {
    // The check sits inside the handler, so a press does nothing without a state or the right to
    // choose, whichever way it arrives.
    const next = canChoose && state ? cycleNextId(places, current, 1) : undefined
    if (next !== undefined) set(next)
  }
  // Just the bits of the five relics are tested, so the crystal's colour bits in the same byte add
  // no place to the cycle.
  const cycleRelic = cycle(placesOwned(state?.bodyParts ?? 0, CV2_RELICS), equippedItem, itemSet)
  const cycleSubWeapon = cycle(placesOwned(state?.subWeapons ?? 0, CV2_SUB_WEAPONS), equippedSubWeapon, subWeaponSet)
  // Null while nothing can be chosen, so no actions are handed over then.
  useTrackerActions(canChoose && state ? { tabPrev: cycleRelic, tabNext: cycleSubWeapon } : null)
  return { equippedItem, equippedSubWeapon, cycleRelic, cycleSubWeapon }
}

function Stats({ state }: { state: Cv2State }) {
  // Keeps null apart from 0: an unknown counter is drawn as "?", a counter of zero as 0.
  const decimal = (value: number | null) => (value === null ? null : packedDecimalRead(value))
  // Lives and level are shown as the byte reads, while hearts and XP are packed decimal: 0x0256
  // means 256 hearts, not 598.
  const stats = [
    { label: 'Lives', value: state.lives, colour: '#5ee08f' },
    { label: 'Level', value: state.level, colour: '#7fb2ff' },
    { label: 'Hearts', value: decimal(state.hearts), colour: '#ff6b7d' },
    { label: 'XP', value: decimal(state.experience), colour: '#ffc94a' },
  ]
  return (
    <TrackerCard className="cv2-stats">
      {stats.map(({ label, value, colour }) => (
        <div key={label}>
          <strong style={{ color: colour }}>{value ?? '?'}</strong>
          <span>{label}</span>
        </div>
      ))}
    </TrackerCard>
  )
}

/**
 * Whip, crystal, Silk Bag and Cross come from three different bytes, each with its own encoding: a
 * level, a two-bit colour and single bits.
 */
function Gear({ state }: { state: Cv2State }) {
  const crystal = cv2Crystal(state)
  // An unknown whip is drawn as level 0, the Leather Whip.
  const whip = state.whip ?? 0
  // A level beyond the list gets the plain name, the "?" picture and all pips full, since each pip
  // compares its own level with this one.
  const whipName = CV2_WHIPS[whip] ?? 'Whip'
  // Bit 0 is the Silk Bag and bit 1 the Cross, so a value of 2 means the Cross alone.
  const hasBit = (bit: number) => (((state.moreAcquiredItems ?? 0) >> bit) & 1) === 1
  return (
    <TrackerCard title="Gear">
      <div className="cv2-whip" title={whipName}>
        <Cv2ItemPicture item={CV2_WHIPS[whip]} />
        <strong>{whipName}</strong>
        <span>
          {CV2_WHIPS.map((name, level) => (
            <i key={name} data-full={level <= whip || undefined} />
          ))}
        </span>
      </div>
      <TrackerTiles columns={3}>
        <ItemTile
          name={crystal ? `${crystal} Crystal` : 'Crystal'}
          short={crystal ? `${crystal} Crystal` : 'Crystal'}
          isOwned={crystal !== null}
          picture={<Cv2ItemPicture item={crystal ? `${crystal} Crystal` : undefined} />}
        />
        <ItemTile name="Silk Bag" short="Silk Bag" isOwned={hasBit(0)} picture={<Cv2ItemPicture item="Silk Bag" />} />
        <ItemTile name="Cross" short="Cross" isOwned={hasBit(1)} picture={<Cv2ItemPicture item="Cross" />} />
      </TrackerTiles>
    </TrackerCard>
  )
}

/**
 * The count is padded to two digits, so 6 reads "× 06", and a count of 0 leaves the tile not
 * owned.
 */
const Consumable = ({ name, count }: { name: string; count: number }) => (
  <ItemTile
    name={name}
    short={name}
    text={`× ${String(Math.max(0, count)).padStart(2, '0')}`}
    isOwned={count > 0}
    picture={<Cv2ItemPicture item={name} />}
  />
)

/**
 * The display name doubles as the file name: "Silver Knife" becomes silver-knife.svg. Renaming an
 * item in cv2State therefore changes which picture is asked for.
 */
const pictureUrl = (item: string) =>
  `${ipc.trackerPicturesUrl}/castlevania2/${item.toLowerCase().replaceAll(' ', '-')}.svg`

/** From the service's picture host. A faint "?" stands for what has no picture, or none that could be loaded. */
function Cv2ItemPicture({ item }: { item: string | undefined }): ReactNode {
  // Remembers which item failed rather than that one failed. When the whip changes from Chain Whip
  // to Morning Star, the new picture is tried without any reset.
  const [itemFailed, setItemFailed] = useState<string>()
  if (!item || item === itemFailed) return <span className="cv2-picture">?</span>
  return <img className="cv2-picture" src={pictureUrl(item)} alt="" onError={() => setItemFailed(item)} />
}
