// The requests that operations send which are not plain table rows.
import { gzipSync } from 'node:zlib'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { WorkerRun } from '../system/workerRun'
import { AuthApi } from './AuthApi'
import { ChallengesApi } from './ChallengesApi'
import { RecordingService } from './testing/recordingService'
import { vantorCreate } from './testing/vantorCreate'
import type { VantorApi } from './VantorApi'

const service = new RecordingService()
let credentials = {}
beforeAll(() => service.start())
beforeEach(() => {
  service.reset()
  credentials = { retroAchievements: { username: ' ada ', password: '' } }
})
afterAll(() => service.stop())

const clientCreate = (workerRun: WorkerRun = () => expect.unreachable()) =>
  vantorCreate(service.base, workerRun, () => credentials)

const longList = Array.from({ length: 2001 }, (_, id) => ({ id }))
const own = { computerName: 'den', os: 'LINUX' }
const packed = (list: unknown) => gzipSync(JSON.stringify(list)).toString('base64')
const query = (values: object) => ({ query: { ...own, ...values } })
const body = (values: object) => ({ body: { ...own, ...values } })

test.each<[keyof VantorApi, unknown[], string, object]>([
  ['systemsGet', [], 'GET /account/systems', {}],
  ['systemGet', ['NES'], 'GET /account/systems/NES', {}],
  ['userCollectionsGet', [], 'GET /account/collections', {}],
  ['userCollectionGet', ['a/b c'], 'GET /account/collections/a%2Fb%20c', {}],
  ['userCollectionGamesGet', ['c'], 'GET /account/collections/c/games', query({})],
  ['userCollectionDelete', ['c'], 'DELETE /account/collections/c', body({})],
  ['collectionGameAdd', ['c', 'g'], 'PUT /account/collections/c/games/g', {}],
  ['collectionGameRemove', ['c', 'g'], 'DELETE /account/collections/c/games/g', body({})],
  ['gameFavoriteGet', ['g'], 'GET /account/games/g/favorite', {}],
  ['gameFavoriteAdd', ['g'], 'PUT /account/games/g/favorite', {}],
  ['gameFavoriteRemove', ['g'], 'DELETE /account/games/g/favorite', {}],
  [
    'userFilesCreate',
    ['NES', 'SCAN', []],
    'POST /account/files',
    body({ systemCode: 'NES', source: 'SCAN', userFiles: packed([]) }),
  ],
  ['userFilesDelete', ['NES', longList], 'DELETE /account/files', body({ systemCode: 'NES', files: packed(longList) })],
  ['userGamesUpdate', ['NES', [1]], 'PUT /account/user-games', body({ systemCode: 'NES', userGames: packed([1]) })],
  [
    'userGamePreferencesPatch',
    ['g', { title: 'x' }],
    'PATCH /account/user-games/g/preferences',
    { query: own, body: { title: 'x', os: 'LINUX' } },
  ],
  ['userGameRecommendationGet', ['g', 'x'], 'GET /account/games/g/recommendations', query({ type: 'x' })],
  [
    'gameMetadataLaunchBoxAssetsCreate',
    ['g'],
    'POST /account/games/g/metadata-assets/launchbox/create',
    body({ deleteStale: true }),
  ],
  [
    'gameMetadataRaSyncSingle',
    ['g', { url: 'u' }],
    'POST /account/games/g/metadata-assets/retroachievements/sync-single',
    body({ gameId: 'g', url: 'u' }),
  ],
  ['steamGridDbSearch', [' a b '], 'GET /account/steam-grid-db/search', query({ q: 'a b' })],
  ['steamGridDbGameGrids', [7, 0, 'true'], 'GET /account/steam-grid-db/games/7/grids', query({ page: '0' })],
  [
    'steamGridDbGameGrids',
    [7, undefined, true],
    'GET /account/steam-grid-db/games/7/grids',
    query({ portrait: 'true' }),
  ],
  ['userGamePortraitGeneratedDelete', ['g'], 'DELETE /account/user-games/g/portrait-generated', { query: own }],
  [
    'userGamePortraitAiGenerate',
    ['g', { style: 'x', os: 'WEB' }],
    'POST /account/user-games/g/portrait-ai/generate',
    { query: { computerName: 'den', os: 'WEB' }, body: { style: 'x', os: 'WEB' } },
  ],
  ['comfyUiImagesPost', [{ prompt: 'x' }], 'POST /comfyui/images', body({ prompt: 'x' })],
  [
    'userGameSteamGridAssetUpload',
    ['g', 'logo', ' u '],
    'POST /account/user-games/g/steam-grid-asset',
    { query: own, body: { imageUrl: 'u', assetKind: 'logo' } },
  ],
  ['userGameYouTubeTrailerCreate', ['g', ' u '], 'POST /account/user-games/g/youtube-trailer', body({ url: 'u' })],
  ['playlistsRadioGet', [], 'GET /account/playlists/radios', query({ scope: 'system', includePromoted: '0' })],
  [
    'playlistsRadioBroadcastSnapshotGet',
    ['all', true],
    'GET /account/playlists/radios/broadcast',
    query({ scope: 'all', includePromoted: '1' }),
  ],
  ['musicQuizMcChoices', ['a', 'x/y'], 'GET /quizzes/music/a/mc/x%2Fy', query({})],
  [
    'musicQuizAutocomplete',
    ['a', { q: 'z', limit: 5, other: 1 }],
    'GET /quizzes/music/a/autocomplete',
    query({ q: 'z', limit: '5' }),
  ],
  ['accountAchievementsGet', [], 'GET /account/achievements', query({})],
  ['accountAchievementsGet', [{ skipStaleEval: true }], 'GET /account/achievements', query({ skipStaleEval: '1' })],
  ['profileBannerAssetsGet', ['  '], 'GET /account/profile/banner-assets', query({})],
  [
    'raUserCompletionProgress',
    [],
    'GET /retro-achievements/user-completion-progress',
    query({ raUsername: 'ada', o: '0', c: '100' }),
  ],
  [
    'raUserRecentAchievements',
    [],
    'GET /retro-achievements/user-recent-achievements',
    query({ raUsername: 'ada', recentMinutes: '129600' }),
  ],
  [
    'raSyncUserAchievements',
    ['full'],
    'POST /retro-achievements/sync-user-achievements',
    body({ raUsername: 'ada', mode: 'full' }),
  ],
  // A user name without a password: the look-up alone.
  ['raHashLookup', ['h'], 'GET /retro-achievements/hash-lookup', query({ hash: 'h' })],
])('%s %j', async (name, values, call, sent) => {
  const vantor = clientCreate()
  await (vantor[name] as (...values: unknown[]) => Promise<unknown>)(...values)
  expect(service.calls).toEqual([{ call, ...sent, authorization: 'Bearer secret' }])
})

test('a worker ranks what the service finds for a title; a failure is no empty list', async () => {
  const runs: unknown[] = []
  const vantor = clientCreate(async (...run) => runs.push(run) as never)
  service.answerWith({ vantorRows: [] })
  await vantor.matchesFindGamesByQuery('NES', 'star')
  await vantor.gameIgdbMediaMatchesGet('g', 'NES', 'star')
  const asked = { systemCode: 'NES', query: 'star' }
  expect(service.calls).toMatchObject([
    { call: 'POST /matches/find-games-by-query', body: asked },
    { call: 'POST /account/games/g/igdb-media/matches', body: asked },
  ])
  const catalogs = { vantorRows: [] }
  expect(runs).toEqual([
    ['queryGamesMatchPc', { ...asked, catalogs }, { owner: 'ApiVantor' }],
    ['queryGamesMatchPc', { ...asked, catalogs, preferExactIgdbOnly: true }, { owner: 'ApiVantor' }],
  ])
  service.answerWith('', 500)
  await expect(vantor.matchesFindGamesByQuery('NES', 'star')).rejects.toThrow('An error occurred')
})

test('a list of games brings no pictures but the covers, and a refusal of it stays one', async () => {
  const vantor = clientCreate()
  const assets = [{ id: 'a' }]
  const games = [{ urlFrontCover: 'c' }, { urlFrontCover: null }].map((game) => ({
    ...game,
    assets,
    filteredAssets: assets,
  }))
  const userFiles = [{ id: 'f', game: games[0] }]
  service.answerWith({ data: games.map((game) => ({ id: 'u', game, userFiles })), total: 2 })
  expect(await vantor.userGamesGet()).toEqual({
    data: [
      { id: 'u', game: { urlFrontCover: 'c', assets: [], filteredAssets: [] }, userFiles: [{ id: 'f' }] },
      { id: 'u', game: { urlFrontCover: null, assets, filteredAssets: [] }, userFiles: [{ id: 'f' }] },
    ],
    total: 2,
  })
  service.answerWith({ data: [{ id: 'c', collectionGames: [{ gameId: 'g', game: games[0] }] }], total: 1 })
  expect(await vantor.userCollectionsGet()).toMatchObject({
    data: [{ id: 'c', collectionGames: [{ gameId: 'g', game: { urlFrontCover: 'c', assets: [] } }] }],
  })
  service.answerWith({ statusCode: 400, message: 'no' }, 400)
  expect(await vantor.userGamesGet()).toEqual({ statusCode: 400, message: 'no' })
})

test('a look-up has the service fetch the rest with the saved account', async () => {
  credentials = { retroAchievements: { username: 'ada', password: 'key' } }
  service.answerWith({ raGameId: 5 })
  expect(await clientCreate().raHashLookup('h')).toEqual({ raGameId: 5 })
  await expect.poll(() => service.calls.length).toBe(2)
  const account = { raUsername: 'ada', raPassword: 'key' }
  expect(service.calls[1]).toMatchObject({
    call: 'POST /retro-achievements/patch-hydrate',
    body: { hash: 'h', raGameId: 5, ...account },
  })
})

test('without a user name of RetroAchievements nobody is asked', async () => {
  credentials = { retroAchievements: { username: ' ', password: 'x' } }
  const vantor = clientCreate()
  expect(await vantor.raUserGameProgress(1)).toEqual({ noCredentials: true })
  expect(await vantor.raWebInternalDeleteUserAchievement(1)).toMatchObject({ ok: false, status: 0 })
  expect(service.calls).toEqual([])
})

test('an id that would lead to another path is refused', async () => {
  await expect(clientCreate().userFileGet('..')).rejects.toThrow('is no id')
  expect(service.calls).toEqual([])
})

test('pictures are sent as forms, and a refusal raises with its reasons', async () => {
  const vantor = clientCreate()
  const fileData = new Uint8Array([65, 66])
  service.stored = {}
  await vantor.gameAssetUserImageUpload('g', {
    fileData,
    fileName: 'a.JPG',
    type: 'LOGO',
    region: 'USA',
    label: ' ',
  } as never)
  await vantor.dynamicBezelMapAutomapSave({ image: fileData, gridCols: 2 } as never)
  const [image, automap] = service.calls
  expect([image.call, image.authorization]).toEqual(['POST /account/games/g/assets/upload', undefined])
  expect(image.body).toMatch(/name="file"; filename="a.JPG"\r\nContent-Type: image\/jpeg\r\n\r\nAB\r\n/)
  expect(image.body).not.toContain('name="label"')
  expect(automap.body).toMatch(/filename="automap.png"[\s\S]*name="gridCols"\r\n\r\n2\r\n/)

  const message = [{ constraints: { a: 'one', b: 'two' } }, { constraints: { c: 'three' } }]
  service.answerWith({ statusCode: 400, message }, 400)
  await expect(vantor.userGameCustomAssetUpload('g', 'logo', fileData, 'a.png')).rejects.toThrow('one, two; three')
  expect(service.calls[2].query).toEqual({ ...own, assetKind: 'logo' })
  service.answerWith({ statusCode: 400, message: ['a', 'b'] }, 400)
  await expect(vantor.userGameYouTubeTrailerCreate('g', 'u')).rejects.toThrow('a, b')
  service.answerWith('<html>Sign in to this network</html>')
  await expect(vantor.userGameCustomAssetUpload('g', 'logo', fileData, 'a.png')).rejects.toThrow('Upload failed')
})

test('the account says which computer signs in, and raises when a change is refused', async () => {
  const auth = new AuthApi(service.base)
  await auth.deviceCodeCreate()
  await auth.signup('ada', 'a@b', 'pass')
  await auth.profileImageUpload({ buffer: new Uint8Array([65]) })
  expect(service.calls[0]).toMatchObject({ call: 'POST /auth/device/code', body: { clientName: 'den', ...own } })
  expect(service.calls[1].body).toEqual({ name: 'ada', email: 'a@b', password: 'pass', ...own })
  expect(service.calls[2].body).toMatch(/filename="profile-image"\r\nContent-Type: application\/octet-stream/)
  service.answerWith({ statusCode: 400, message: ['a', 'b'] }, 400)
  await expect(auth.accountUpdate({ name: '' })).rejects.toThrow('a, b')
  service.answerWith('', 500)
  await expect(auth.accountUpdate({ name: '' })).rejects.toThrow('An error occurred')
})

test('challenges insist on their list or raise', async () => {
  const challenges = new ChallengesApi(service.base)
  service.answerWith({ data: [1] })
  expect(await challenges.campaignsGet()).toEqual([1])
  service.answerWith({})
  await expect(challenges.campaignsGet()).rejects.toThrow('Could not load challenge campaigns.')
  service.answerWith('')
  await expect(challenges.setGet('s')).rejects.toThrow('Could not load challenge set.')
  service.answerWith({ id: 'r' })
  await challenges.stageReplaysPost('s', { items: [], clientPlatform: 'other' } as never)
  expect(service.calls[3].body).toEqual({
    items: [],
    clientPlatform: 'DESKTOP',
    clientVersion: expect.any(String),
    ...own,
  })
  service.answerWith({ statusCode: 404, message: 'Gone' }, 404)
  await expect(challenges.setGet('s')).rejects.toThrow('Gone')
})
