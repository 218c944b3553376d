/** The folders and files of an emulator that the program knows by their purpose. */
export type ResourceLocationType =
  | 'states'
  | 'saves'
  | 'system'
  | 'cores'
  | 'coresInstalled'
  | 'cfg'
  | 'coreOptions'
  | 'bios'
  | 'firmware'
  | 'firmwareCheck'
  | 'firmwareCheckAlt'
  | 'firmwareCheckFont'
  | 'mainIni'
  | 'cheats'
  | 'patches'
  | 'yml'
  | 'settings'
  | 'ini'
  | 'config'
  | 'qtConfig'

export interface ResourceLocation {
  type: ResourceLocationType
  /** A folder; for the checks of firmware a file. */
  path: string
  /** The configuration file in the folder. */
  fileName?: string
  /** Whether the settings screens may edit the file. Such files also follow the player to other computers. */
  editable: boolean
}

/** A folder that depends on the game or on the core that runs it. */
export interface DynamicPath {
  type: ResourceLocationType
  path: string
}
