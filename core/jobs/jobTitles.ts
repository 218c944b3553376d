// What the player reads about a job, by its type.
import { JobType } from '../../common/enumerations'
import { STEAM_FOLDER_ID } from '../../common/library/steamGames'
import type { Job, JobOptions, JobRequest } from '../../common/records'

type JobTitles = Pick<Job, 'titlePending' | 'titleSuccess' | 'titleFailed'>

/** While the job waits and runs, after its success, and after its failure. */
type Titles = [pending: string, success: string, failed: string]

interface OptionRow {
  type: JobType
  option: Pick<JobOptions, 'pcScanMode' | 'folderId'>
  titles: Titles
}

const titles: Record<JobType, Titles> = {
  APP_UPDATE_DOWNLOAD: ['Download app update', 'Downloaded app update', 'Failed to download app update'],
  SYSTEM_GAMES_SCAN: ['Scan games', 'Scanned games', 'Failed to scan games'],
  SYSTEM_GAMES_MATCH: ['Match games', 'Matched games', 'Failed to match games'],
  USER_FILES_SYNC_DELETED_BY_SYSTEM: [
    'Check for deleted games',
    'Check for deleted games',
    'Failed to check for deleted games',
  ],
  USER_FILES_DELETE_UNSUPPORTED_BY_SYSTEM: [
    'Delete unsupported games',
    'Deleted unsupported games',
    'Failed to delete unsupported games',
  ],
  USER_FILE_SAVES_SCAN: ['Scan save files', 'Scanned save files', 'Failed to scan save files'],
  GAME_RELATED_GENERATE: ['Related games', 'Generated related games', 'Failed to generate related games'],
  MAME_MERGED_SET_CHILDREN_DETECT: ['Scan merged set', 'Scanned merged set', 'Failed to scan merged set'],
  FOLDER_REMOVE: ['Remove game folder', 'Removed game folder', 'Failed to remove game folder'],
  EMULATOR_INSTALL: ['Install emulator', 'Installed emulator', 'Failed to install emulator'],
  EMULATOR_REGISTER: ['Register emulator', 'Registered emulator', 'Failed to register emulator'],
  EMULATOR_LAUNCH: ['Launch emulator', 'Launched emulator', 'Failed to launch emulator'],
  EMULATOR_UNINSTALL: ['Uninstall emulator', 'Uninstalled emulator', 'Failed to uninstall emulator'],
  EMULATOR_DEREGISTER: ['Deregister emulator', 'Deregistered emulator', 'Failed to deregister emulator'],
  EMULATOR_CORE_INSTALL: ['Install core', 'Installed core', 'Failed to install core'],
  EMULATOR_CORE_UNINSTALL: ['Uninstall core', 'Uninstalled core', 'Failed to uninstall core'],
  REFRESH_GAMES: ['Refresh games', 'Refreshed games', 'Failed to refresh games'],
  LAUNCH_PREFLIGHT_STATE: ['Prepare save states', 'Prepared save states', 'Failed to prepare save states'],
  LAUNCH_EXEC: ['Launch game', 'Launched game', 'Failed to launch game'],
}

/** These hold instead where their option fits. */
const optionRows: OptionRow[] = [
  {
    type: JobType.SYSTEM_GAMES_SCAN,
    option: { pcScanMode: 'steam' },
    titles: ['Scan Steam games', 'Scanned Steam games', 'Failed to scan Steam games'],
  },
  {
    type: JobType.SYSTEM_GAMES_SCAN,
    option: { pcScanMode: 'folders' },
    titles: ['Scan non-Steam games', 'Scanned non-Steam games', 'Failed to scan non-Steam games'],
  },
  {
    type: JobType.FOLDER_REMOVE,
    option: { folderId: STEAM_FOLDER_ID },
    titles: ['Remove Steam games', 'Removed Steam games', 'Failed to remove Steam games'],
  },
]

export function jobTitlesGet({ type, options }: Pick<JobRequest, 'type' | 'options'>): JobTitles {
  const row = optionRows.find(
    (candidate) =>
      candidate.type === type && Object.entries(candidate.option).every(([name, value]) => options?.[name] === value),
  )
  const [titlePending, titleSuccess, titleFailed] = row?.titles ?? titles[type]
  return { titlePending, titleSuccess, titleFailed }
}
