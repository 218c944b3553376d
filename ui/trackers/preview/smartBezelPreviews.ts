/** A stop on the way through a game, for the preview of its tracker. */
export interface RunPreset {
  label: string
  value: number
}

interface SmartBezelPreview {
  title: string
  /** Under which the tracker finds what is set here. */
  trackerKey: string
  /** How far through the game the preview begins. */
  progress: number
  presets: readonly RunPreset[]
  /** The accessible name of the slider, or what is written over the scenes. */
  label: string
  /** The presets are scenes, with nothing between them. */
  hasScenes?: boolean
  /** With a control for the game's time of day. */
  hasClock?: boolean
  /** With a control for guards who have seen the player. */
  hasAlert?: boolean
  /** With a choice between the two kinds of play. */
  hasAdventure?: boolean
}

export const presets = (...stops: [label: string, value: number][]): RunPreset[] =>
  stops.map(([label, value]) => ({ label, value }))

/** What the preview page can set for each tracker, by the game's RetroAchievements id. */
export const SMART_BEZEL_PREVIEWS: Partial<Record<number, SmartBezelPreview>> = {
  1454: {
    title: 'The Legend of Zelda',
    trackerKey: 'zelda1',
    progress: 38,
    presets: presets(['Start', 0], ['Level 1', 14], ['Overworld', 38], ['Level 6', 70], ['Ganon', 100]),
    label: 'Zelda bezel run state',
  },
  1461: {
    title: "Castlevania II: Simon's Quest",
    trackerKey: 'castlevania2',
    progress: 62,
    presets: [],
    label: 'Castlevania II bezel run state',
    hasClock: true,
  },
  1486: {
    title: 'Metal Gear',
    trackerKey: 'metalGear',
    progress: 46,
    presets: presets(['Insertion', 0], ['Building 1', 18], ['Building 2', 46], ['Building 3', 72], ['Metal Gear', 100]),
    label: 'Metal Gear bezel run state',
    hasAlert: true,
  },
  1487: {
    title: 'Metroid',
    trackerKey: 'metroid',
    progress: 34,
    presets: presets(['Start', 0], ['Brinstar', 34], ['Norfair', 62], ['Tourian', 92], ['100%', 100]),
    label: 'Metroid bezel run state',
  },
  1498: {
    title: 'Rygar',
    trackerKey: 'rygar',
    progress: 45,
    presets: presets(['Start', 0], ['Garloz', 20], ['Rolsa', 45], ['Dorago', 75], ['Ligar', 100]),
    label: 'Rygar bezel run state',
  },
  1571: {
    title: 'The Battle of Olympus',
    trackerKey: 'battleOfOlympus',
    progress: 50,
    presets: presets(['Arcadia', 0], ['Argolis', 22], ['Peloponnesus', 50], ['Crete', 74], ['Tartarus', 100]),
    label: 'Battle of Olympus bezel run state',
  },
  9999: {
    title: 'Phantasy Star',
    trackerKey: 'phantasyStar1',
    progress: 3,
    presets: presets(
      ['Alis alone', 0],
      ['Myau joins', 1],
      ['Party KO', 2],
      ['Medusa Tower', 3],
      ['Palma overworld', 4],
      ['Motavia overworld', 5],
      ['Dezoris overworld', 6],
    ),
    label: 'Presets',
    hasScenes: true,
  },
  10001: {
    title: 'Golvellius: Valley of Doom',
    trackerKey: 'golvellius',
    progress: 45,
    presets: presets(['Start', 0], ['Desert', 20], ['Swamp', 45], ['Crawky', 72], ['Golvellius', 100]),
    label: 'Golvellius bezel run state',
  },
  13233: {
    title: 'SpellCaster',
    trackerKey: 'spellCaster',
    progress: 40,
    presets: presets(['Summit', 0], ['Izumo', 20], ['Kashima', 40], ['Dannoura', 66], ['Underworld', 100]),
    label: 'SpellCaster bezel run state',
    hasAdventure: true,
  },
}
