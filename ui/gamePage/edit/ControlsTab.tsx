/*
 * Offers the choice of controller for a game and tells which one applies now. The choices are two
 * general ones plus the light guns of the game's system. The select is bound by name to the
 * surrounding form, while the sentence under it is built from the stored records, so the two can
 * differ until the form is saved.
 */
import { GameInputProfileType, SystemCodeType } from '../../../common/enumerations'
import type { Game, UserGame } from '../../../common/records'
import { FormSelect, type SelectOption } from '../../kit/ComponentKit'

/** Menus of the dialog open above it. */
export const MENU_Z_INDEX = 1010

const { SMS, GENESIS, NES, SNES, PS1 } = SystemCodeType

/**
 * A system without an entry here gets only the two general choices. For NES the full list has
 * four: Automatic, Standard Controller, NES Zapper and NES Zapper VS.
 */
const LIGHT_GUN_PROFILE_OPTIONS: Partial<Record<SystemCodeType, { label: string; value: GameInputProfileType }[]>> = {
  [SMS]: [{ label: 'SMS Light Phaser', value: GameInputProfileType.SMS_LIGHT_PHASER }],
  [GENESIS]: [
    { label: 'Genesis Menacer', value: GameInputProfileType.MD_MENACER },
    { label: 'Genesis Justifier', value: GameInputProfileType.MD_JUSTIFIER },
  ],
  [NES]: [
    { label: 'NES Zapper', value: GameInputProfileType.NES_ZAPPER },
    { label: 'NES Zapper VS', value: GameInputProfileType.NES_ZAPPER_VS },
  ],
  [SNES]: [
    { label: 'SNES Super Scope', value: GameInputProfileType.SNES_SUPER_SCOPE },
    { label: 'SNES Justifier', value: GameInputProfileType.SNES_JUSTIFIER },
    { label: 'SNES Dual Justifiers', value: GameInputProfileType.SNES_JUSTIFIER_DUAL },
  ],
  [PS1]: [
    { label: 'PS1 GunCon', value: GameInputProfileType.PS1_GUNCON },
    { label: 'PS1 Konami Gun', value: GameInputProfileType.PS1_KONAMI_GUN },
  ],
}

const controllerOptions = (systemCode: SystemCodeType): SelectOption[] => [
  { label: 'Automatic', value: null },
  { label: 'Standard Controller', value: GameInputProfileType.STANDARD_CONTROLLER },
  ...(LIGHT_GUN_PROFILE_OPTIONS[systemCode] ?? []),
]

/** What the game is played with. The line below tells of what is stored, not of what is only chosen. */
export function ControlsTab({ game, userGame }: { game: Game; userGame: UserGame }) {
  const options = controllerOptions(game.systemCode)
  // The check for an empty profile has to come first: Automatic has the value null, so a profile
  // of null would find it and the sentence would read "Automatic currently uses Automatic". A
  // profile that is not among the options of this system is shown by its raw value.
  const ofCatalog = game.inputProfile && options.find(({ value }) => value === game.inputProfile)
  return (
    <>
      <FormSelect
        name="inputProfileOverride"
        label="Controller type"
        variant="filter"
        className="max-w-md"
        options={options}
        portalZIndex={MENU_Z_INDEX}
      />
      <p>
        {userGame.inputProfileOverride
          ? 'Your selection overrides catalog metadata and applies the next time this game launches.'
          : `Automatic currently uses ${ofCatalog ? ofCatalog.label : game.inputProfile || 'the standard controller'} from catalog metadata.`}
      </p>
    </>
  )
}
