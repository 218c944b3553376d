import { SystemCodeType } from '../../common/enumerations'

/** The catalogue's ids of the cores that every new player gets. */
export const welcomeDefaultCores: { systemCode: SystemCodeType; coreId: string }[] = [
  { systemCode: SystemCodeType.NES, coreId: '16beb2a5-1640-42d9-974d-c6885691ef9d' },
  { systemCode: SystemCodeType.GENESIS, coreId: '47ca1c28-2041-4d5d-859c-d89e0ab082f1' },
  { systemCode: SystemCodeType.SNES, coreId: '6990ce9d-0006-493d-844c-a551c911e1dd' },
  { systemCode: SystemCodeType.GBA, coreId: 'cefeceec-da97-4003-8356-f8cc246bde31' },
]

/** The systems that a new player can try with one folder. */
export const welcomeSystems: { value: SystemCodeType; label: string }[] = [
  { value: SystemCodeType.MAME, label: 'Arcade (MAME)' },
  { value: SystemCodeType.NES, label: 'NES' },
  { value: SystemCodeType.SNES, label: 'Super Nintendo' },
  { value: SystemCodeType.GB, label: 'Game Boy' },
  { value: SystemCodeType.GBC, label: 'Game Boy Color' },
  { value: SystemCodeType.GENESIS, label: 'Genesis / Megadrive' },
  { value: SystemCodeType.PS1, label: 'PlayStation' },
  { value: SystemCodeType.PS2, label: 'PlayStation 2' },
  { value: SystemCodeType.SMS, label: 'Sega Master System' },
  { value: SystemCodeType.GG, label: 'Sega Game Gear' },
]
