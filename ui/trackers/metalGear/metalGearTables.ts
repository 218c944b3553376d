export interface MetalGearWeapon {
  id: number
  name: string
  sprite: string
  /** With the silencer on it. */
  silencedSprite?: string
  /** Of its ammunition. */
  ammo?: number
  /** From which share of the way through the game the preview has it. */
  from: number
}

/** In the order of the game. Each weapon's bit is its number less one. The fists are always there. */
export const METAL_GEAR_WEAPONS: readonly MetalGearWeapon[] = [
  { id: 0, name: 'Fists', sprite: 'fist', from: 0 },
  { id: 1, name: 'Handgun', sprite: 'handgun', silencedSprite: 'handgun_s', ammo: 0, from: 2 },
  { id: 2, name: 'Land Mine', sprite: 'mine', ammo: 1, from: 20 },
  { id: 3, name: 'Plastic Explosive', sprite: 'plastic', ammo: 2, from: 6 },
  { id: 4, name: 'Remote Missile', sprite: 'missile', ammo: 3, from: 50 },
  { id: 5, name: 'Submachine Gun', sprite: 'smg', silencedSprite: 'smg_s', ammo: 4, from: 30 },
  { id: 6, name: 'Grenade Launcher', sprite: 'glauncher', ammo: 5, from: 44 },
  { id: 7, name: 'Rocket Launcher', sprite: 'rlauncher', ammo: 6, from: 62 },
]
export const WEAPONS_SHOWN = [0, 1, 5, 6, 7, 4, 3, 2].map((id) => METAL_GEAR_WEAPONS[id]!)

/** The silencer is no weapon, but has a bit among them. */
export const SILENCER = { bit: 7, from: 68 }

export interface MetalGearItem {
  id: number
  name: string
  /** For the tile, where the name is too long. */
  short?: string
  hint: string
  sprite: string
  /** The player can use it; others work by being chosen. */
  isUsable?: true
  isHazard?: true
  /** The share of the way through the game from and until which the preview has it. */
  from: number
  until?: number
}

export const CIGARETTES = 9
export const RATION = 25
/** The cards are the numbers 1 to 8. */
export const METAL_GEAR_CARDS = [1, 2, 3, 4, 5, 6, 7, 8]
export const CARDS_FROM = [8, 18, 30, 42, 54, 66, 78, 90]

/** In the order in which they are shown. An item's bit is its number less one. */
export const METAL_GEAR_EQUIPMENT: readonly MetalGearItem[] = [
  { id: RATION, name: 'Ration', hint: 'Restores life', sprite: 'ration', isUsable: true, from: 4 },
  { id: 11, name: 'Binoculars', hint: 'Scout next screen', sprite: 'binoc', isUsable: true, from: 10 },
  { id: 10, name: 'Gas Mask', hint: 'Gas rooms', sprite: 'gasmask', from: 38 },
  { id: 18, name: 'Body Armor', hint: 'Halves damage', sprite: 'armor', from: 54 },
  { id: 17, name: 'Mine Detector', hint: 'Shows mines', sprite: 'minedet', from: 24 },
  { id: 15, name: 'Infrared Goggles', short: 'IR Goggles', hint: 'Laser beams', sprite: 'goggles', from: 34 },
  { id: 21, name: 'Flashlight', hint: 'Dark rooms', sprite: 'flashlight', from: 48 },
  { id: 20, name: 'Antidote', hint: 'Cures scorpion poison', sprite: 'antidote', isUsable: true, from: 52 },
  { id: 16, name: 'Iron Glove', hint: 'Punch hidden doors', sprite: 'glove', from: 26 },
  { id: 22, name: 'Compass', hint: 'Desert route', sprite: 'compass', from: 74 },
  { id: 23, name: 'Oxygen Tank', hint: 'Underwater', sprite: 'oxygen', from: 64 },
  { id: 13, name: 'Bomb Blast Suit', short: 'Blast Suit', hint: 'Electrified floors', sprite: 'blastsuit', from: 80 },
  { id: 19, name: 'Antenna', hint: 'Boosts transceiver', sprite: 'antenna', from: 16 },
  {
    id: 24,
    name: 'Transmitter',
    hint: 'Enemy tracks you — discard',
    sprite: 'transmitter',
    isUsable: true,
    isHazard: true,
    from: 22,
    until: 40,
  },
  { id: 14, name: 'Enemy Uniform', short: 'Uniform', hint: 'Pass checkpoints', sprite: 'uniform', from: 14 },
  { id: 12, name: 'Cardboard Box', short: 'Box', hint: 'Hide from guards', sprite: 'box', from: 28 },
]

interface Rank {
  life: number
  /** Of the 24 cells of the life bar. */
  cells: number
  /** Hostages to free for the next rank. */
  hostages?: number
  /** Rations that can be carried. */
  rations: number
}

export const METAL_GEAR_RANKS: readonly Rank[] = [
  { life: 5, cells: 6, hostages: 5, rations: 3 },
  { life: 8, cells: 12, hostages: 10, rations: 6 },
  { life: 12, cells: 18, hostages: 15, rations: 9 },
  { life: 15, cells: 24, rations: 12 },
]
