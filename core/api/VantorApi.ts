// The client of the service's resources. Nearly all of its operations are rows in `table/`. Those in this file make
// more than one call, or need something that only this computer knows.
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type {
  UserEmulatorSaveInput,
  UserEmulatorSavesQuery,
  UserFileSaveInput,
  UserFileSavesQuery,
  UserFileStateInput,
  UserFileStatesQuery,
} from '../../common/channel/saves'
import type { RaWebDeleteResult, VantorAchievementsCalls } from '../../common/channel/vantor/achievements'
import type { GameMatches } from '../../common/channel/vantor/curation'
import type { VantorCalls } from '../../common/channel/vantor/VantorCalls'
import type { SystemCodeType } from '../../common/enumerations'
import type { Id, PlayJamHub, RadioTracks, Track } from '../../common/records'
import { type ServiceAnswer, throwIfApiError } from '../../common/serviceAnswer'
import type { GamesQueryInput } from '../../workers/protocol/WorkerJobs'
import { raWebLoginAndAchievementDelete } from '../retroAchievements/siteSession'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import { buildSettingsGet } from '../system/buildSettings'
import { loggerGet } from '../system/LoggerApi'
import type { WorkerRun } from '../system/workerRun'
import type { BaseApi } from './BaseApi'
import { type PatchTarget, RetroAchievementsAccount } from './RetroAchievementsAccount'
import { servicePath } from './table/ServiceClient'
import type { UserEmulatorSavesApi } from './UserEmulatorSavesApi'
import type { UserFileDataApi } from './UserFileDataApi'
import type { UserFileSavesApi } from './UserFileSavesApi'
import type { UserFileStatesApi } from './UserFileStatesApi'
import { VantorArtworkApi } from './VantorArtworkApi'

type Answer<Name extends keyof VantorAchievementsCalls> = ReturnType<VantorAchievementsCalls[Name]>

const RECENT_MINUTES = 90 * 24 * 60
/** The service only notes a folder, and the rest of an import waits for it. */
const FOLDER_SILENCE_MS = 30_000

export class VantorApi extends VantorArtworkApi implements ServiceOf<VantorCalls> {
  /** Hears of each library folder that is added on this computer. */
  onFolderAdded: (path: string) => void = () => {}
  private readonly retroAchievements: RetroAchievementsAccount

  constructor(
    apiBase: BaseApi,
    apiLocalStorage: Pick<LocalStorageApi, 'credentialsGet'>,
    private readonly apiUserFileStates: UserFileStatesApi,
    private readonly apiUserFileSaves: UserFileSavesApi,
    private readonly apiUserEmulatorSaves: UserEmulatorSavesApi,
    private readonly apiUserFileData: UserFileDataApi,
    private readonly workerRun: WorkerRun,
  ) {
    super(apiBase)
    this.retroAchievements = new RetroAchievementsAccount(apiBase, apiLocalStorage)
  }

  userFolderCreate(folder: Parameters<VantorCalls['userFolderCreate']>[0]) {
    this.onFolderAdded(folder.path)
    const answer = this.apiBase._apiPost('/account/folders', folder, true, FOLDER_SILENCE_MS)
    return answer as ReturnType<VantorCalls['userFolderCreate']>
  }

  async matchesFindGamesByQuery(systemCode: SystemCodeType, query: string): Promise<GameMatches> {
    const catalogs = await this.apiBase._apiPost('/matches/find-games-by-query', { systemCode, query })
    return this.gamesRank({ systemCode, query, catalogs })
  }

  async gameIgdbMediaMatchesGet(gameId: Id, systemCode: SystemCodeType, query: string): Promise<GameMatches> {
    const path = servicePath`/account/games/${gameId}/igdb-media/matches`
    const catalogs = await this.apiBase._apiPost(path, { systemCode, query })
    return this.gamesRank({ systemCode, query, catalogs, preferExactIgdbOnly: true })
  }

  async albumsRadioGet(stationKey: string): Promise<Track[] | undefined> {
    const answer = (await this.playlistRadioTracksGet(stationKey)) as Partial<RadioTracks> | null
    return answer?.tracks
  }

  raHashLookup(hash: string): Answer<'raHashLookup'> {
    return this.retroAchievements.lookUp('/retro-achievements/hash-lookup', { hash })
  }

  raGameLookup(raGameId: number): Answer<'raGameLookup'> {
    return this.retroAchievements.lookUp('/retro-achievements/game-lookup', { raGameId })
  }

  raPatchHydrateSchedule(target: PatchTarget) {
    this.retroAchievements.patchHydrateSchedule(target)
  }

  raUserGameProgress(raGameId: number): Answer<'raUserGameProgress'> {
    return this.retroAchievements.userGet('/retro-achievements/user-game-progress', { raGameId })
  }

  raUserCompletionProgress(offset?: number, count?: number): Answer<'raUserCompletionProgress'> {
    const query = { o: offset ?? 0, c: count ?? 100 }
    return this.retroAchievements.userGet('/retro-achievements/user-completion-progress', query)
  }

  raUserRecentAchievements(recentMinutes?: number): Answer<'raUserRecentAchievements'> {
    const query = { recentMinutes: recentMinutes ?? RECENT_MINUTES }
    return this.retroAchievements.userGet('/retro-achievements/user-recent-achievements', query)
  }

  raUserGameAchievementGrid(raGameId: number): Answer<'raUserGameAchievementGrid'> {
    return this.retroAchievements.userGet('/retro-achievements/user-game-achievement-grid', { raGameId })
  }

  raSyncUserAchievements(mode?: string): Answer<'raSyncUserAchievements'> {
    return this.retroAchievements.userPost('/retro-achievements/sync-user-achievements', { mode })
  }

  async raWeeklyHubGet(): Promise<ServiceAnswer<PlayJamHub>> {
    const startedAt = performance.now()
    loggerGet().info('[playjam] ipc:raWeeklyHubGet:start')
    const answer = (await this.apiBase._apiGet('/retro-achievements/weekly-hub')) as Partial<PlayJamHub> | null
    const duration = Math.round(performance.now() - startedAt)
    const gameCount = answer?.games?.length ?? 0
    loggerGet().info(`[playjam] ipc:raWeeklyHubGet:done ms=${duration} gameCount=${gameCount}`)
    return answer as ServiceAnswer<PlayJamHub>
  }

  async raWebInternalDeleteUserAchievement(achievementId: number): Promise<RaWebDeleteResult> {
    const { username, password } = this.retroAchievements.credentialsGet()
    if (username && password) {
      const { retroAchievementsUrl } = buildSettingsGet()
      return raWebLoginAndAchievementDelete({ username, password, achievementId }, retroAchievementsUrl)
    }
    const loginError = 'RetroAchievements username/password not saved in Settings → credentials.'
    return { ok: false, status: 0, loginError }
  }

  userFileStatesGet(query: UserFileStatesQuery) {
    return this.apiUserFileStates.userFileStatesGet(query)
  }

  userFileStateCreate(state: UserFileStateInput) {
    return this.apiUserFileStates.userFileStateCreate(state)
  }

  userFileStateDelete(stateId: Id) {
    return this.apiUserFileStates.userFileStateDelete(stateId)
  }

  userFileSavesGet(query: UserFileSavesQuery) {
    return this.apiUserFileSaves.userFileSavesGet(query)
  }

  userFileSaveLatestGet(userFileId: Id, slot?: number | null) {
    return this.apiUserFileSaves.userFileSaveLatestGet(userFileId, slot)
  }

  userFileSaveCreate(save: UserFileSaveInput) {
    return this.apiUserFileSaves.userFileSaveCreate(save)
  }

  userFileSaveDelete(saveId: Id) {
    return this.apiUserFileSaves.userFileSaveDelete(saveId)
  }

  userEmulatorSavesGet(query: UserEmulatorSavesQuery) {
    return this.apiUserEmulatorSaves.userEmulatorSavesGet(query)
  }

  userEmulatorSaveLatestGet(userEmulatorId: Id, slot?: number | null) {
    return this.apiUserEmulatorSaves.userEmulatorSaveLatestGet(userEmulatorId, slot)
  }

  userEmulatorSaveCreate(save: UserEmulatorSaveInput) {
    return this.apiUserEmulatorSaves.userEmulatorSaveCreate(save)
  }

  userEmulatorSaveDelete(saveId: Id) {
    return this.apiUserEmulatorSaves.userEmulatorSaveDelete(saveId)
  }

  userFileDataGet(userFileId: Id) {
    return this.apiUserFileData.userFileDataGet(userFileId)
  }

  userFileDataPut(userFileId: Id, body: { data: object }) {
    return this.apiUserFileData.userFileDataPut(userFileId, body)
  }

  userFileDataDelete(userFileId: Id) {
    return this.apiUserFileData.userFileDataDelete(userFileId)
  }

  /**
   * Ranks the candidates of the service by title. Throws when the service has failed: the player must not read that there is
   * no such game.
   */
  private async gamesRank(input: Omit<GamesQueryInput, 'catalogs'> & { catalogs: unknown }): Promise<GameMatches> {
    throwIfApiError(input.catalogs)
    const catalogs = (input.catalogs ?? {}) as GamesQueryInput['catalogs']
    return this.workerRun('queryGamesMatchPc', { ...input, catalogs }, { owner: 'ApiVantor' })
  }
}
