// What the player reads about a job, by its type. Where a type has several rows, the first whose option fits holds.
import { JobType } from '../../common/enumerations'
import { STEAM_FOLDER_ID } from '../../common/library/steamGames'
import type { Job, JobOptions, JobRequest } from '../../common/records'

type JobTitles = Pick<Job, 'titlePending' | 'titleSuccess' | 'titleFailed'>

interface TitleRow {
  type: JobType
  option?: Pick<JobOptions, 'pcScanMode' | 'folderId'>
  /** While the job waits and runs, after its success, and after its failure. */
  titles: [pending: string, success: string, failed: string]
}

const rows: TitleRow[] = [
  {
    type: JobType.APP_UPDATE_DOWNLOAD,
    titles: ['Download app update', 'Downloaded app update', 'Failed to download app update'],
  },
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
  { type: JobType.SYSTEM_GAMES_SCAN, titles: ['Scan games', 'Scanned games', 'Failed to scan games'] },
  { type: JobType.SYSTEM_GAMES_MATCH, titles: ['Match games', 'Matched games', 'Failed to match games'] },
  {
    type: JobType.USER_FILES_SYNC_DELETED_BY_SYSTEM,
    titles: ['Check for deleted games', 'Check for deleted games', 'Failed to check for deleted games'],
  },
  {
    type: JobType.USER_FILES_DELETE_UNSUPPORTED_BY_SYSTEM,
    titles: ['Delete unsupported games', 'Deleted unsupported games', 'Failed to delete unsupported games'],
  },
  {
    type: JobType.USER_FILE_SAVES_SCAN,
    titles: ['Scan save files', 'Scanned save files', 'Failed to scan save files'],
  },
  {
    type: JobType.GAME_RELATED_GENERATE,
    titles: ['Related games', 'Generated related games', 'Failed to generate related games'],
  },
  {
    type: JobType.MAME_MERGED_SET_CHILDREN_DETECT,
    titles: ['Scan merged set', 'Scanned merged set', 'Failed to scan merged set'],
  },
  {
    type: JobType.FOLDER_REMOVE,
    option: { folderId: STEAM_FOLDER_ID },
    titles: ['Remove Steam games', 'Removed Steam games', 'Failed to remove Steam games'],
  },
  {
    type: JobType.FOLDER_REMOVE,
    titles: ['Remove game folder', 'Removed game folder', 'Failed to remove game folder'],
  },
  {
    type: JobType.EMULATOR_INSTALL,
    titles: ['Install emulator', 'Installed emulator', 'Failed to install emulator'],
  },
  {
    type: JobType.EMULATOR_REGISTER,
    titles: ['Register emulator', 'Registered emulator', 'Failed to register emulator'],
  },
  { type: JobType.EMULATOR_LAUNCH, titles: ['Launch emulator', 'Launched emulator', 'Failed to launch emulator'] },
  {
    type: JobType.EMULATOR_UNINSTALL,
    titles: ['Uninstall emulator', 'Uninstalled emulator', 'Failed to uninstall emulator'],
  },
  {
    type: JobType.EMULATOR_DEREGISTER,
    titles: ['Deregister emulator', 'Deregistered emulator', 'Failed to deregister emulator'],
  },
  { type: JobType.EMULATOR_CORE_INSTALL, titles: ['Install core', 'Installed core', 'Failed to install core'] },
  { type: JobType.EMULATOR_CORE_UNINSTALL, titles: ['Uninstall core', 'Uninstalled core', 'Failed to uninstall core'] },
  { type: JobType.REFRESH_GAMES, titles: ['Refresh games', 'Refreshed games', 'Failed to refresh games'] },
  {
    type: JobType.LAUNCH_PREFLIGHT_STATE,
    titles: ['Prepare save states', 'Prepared save states', 'Failed to prepare save states'],
  },
  { type: JobType.LAUNCH_EXEC, titles: ['Launch game', 'Launched game', 'Failed to launch game'] },
]

export function jobTitlesGet({ type, options }: Pick<JobRequest, 'type' | 'options'>): JobTitles {
  const row = rows.find(
    (candidate) =>
      candidate.type === type &&
      Object.entries(candidate.option ?? {}).every(([name, value]) => options?.[name] === value),
  )
  const [titlePending, titleSuccess, titleFailed] = row?.titles ?? ['', '', '']
  return { titlePending, titleSuccess, titleFailed }
}
