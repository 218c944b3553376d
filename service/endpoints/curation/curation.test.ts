/*
 * Checks how pictures and outside links reach a game or a player's library: synced from a linked
 * source, uploaded, chosen from the service's own media or generated. The tests share one service
 * and its clock. Shared assets show up on the game, while custom covers and logos belong to one
 * player's library entry. Refused input is tried next to accepted input, so that each refusal can
 * be put down to the one thing that differs.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'

let service: ServiceForTests
let clock = new Date('2025-03-05T12:00:00Z')
beforeAll(async () => {
  // The clock is read anew on each call, so a test moves the service's time by assigning another
  // date.
  service = await serviceForTests({ now: () => clock })
})
afterAll(() => service.stop())

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * Takes the first hit of the catalog and fails if there is none.
 */
const gameIdOf = async (systemCode: string, title: string): Promise<string> =>
  (await service.get('/account/games-catalog', { systemCode, title }))[0].id

async function upload(path: string, bytes: Buffer, fields: Record<string, string> = {}, token = 'dev-new') {
  const body = new FormData()
  for (const [name, value] of Object.entries(fields)) body.set(name, value)
  // Name and type say PNG whatever the bytes are, so a refusal of other content must come from
  // looking at the bytes.
  body.set('file', new File([new Uint8Array(bytes)], 'picture.png', { type: 'image/png' }))
  // assetKind goes into the query as well as the form, but only when it was given; an empty one is
  // left out.
  const { assetKind, ...query } = { assetKind: fields.assetKind ?? '', computerName: 'Desk' }
  return service.call('POST', path, { body, token, query: { ...query, ...(assetKind && { assetKind }) } })
}

test.each([
  { source: 'igdb', link: { source: 'IGDB', catalogRecordId: '1001' }, path: 'igdb-media', field: 'idIgdb' },
  { source: 'launchbox', link: { lbDbId: 5001 }, path: 'launchbox', field: 'idLaunchBox' },
])('$source: a link opens the previews, and what is synced is the game’s and new no more', async (row) => {
  const gameId = await gameIdOf('SNES', 'Super Mario World')
  const post = async (path: string, body = {}) =>
    (await service.call('POST', `/account/games/${gameId}/${path}`, { body })).body
  const preview = `metadata-assets/${row.source}/preview`
  // Without a link there is no record to take pictures from, so the preview is empty.
  expect(await post(preview)).toMatchObject({ total: 0, new: 0 })
  await post(`${row.path}/confirm-link`, row.link)

  const before = await post(preview)
  // The two sources name their lists differently, so whichever is present is used.
  const [first] = before.assets ?? before.screenshots
  expect(before.new).toBe(before.total)
  const single = `metadata-assets/${row.source}/sync-single`
  // An address that the preview did not offer. The refusal comes in the body as success: false.
  expect(await post(single, { sourceUrl: 'http://169.254.169.254/picture.png' })).toMatchObject({ success: false })
  // Syncing the same picture twice succeeds both times, but the count of new ones below falls by
  // one only, and the game holds it once.
  for (let i = 0; i < 2; i++) expect(await post(single, first)).toMatchObject({ success: true })
  expect(await post(preview)).toMatchObject({ total: before.total, new: before.total - 1 })

  const game = await service.get(`/account/games/${gameId}`)
  expect(game[row.field]).toBeTruthy()
  const synced = game.assets.filter((asset: { sourceUrl: string }) => asset.sourceUrl === first.sourceUrl)
  expect(synced).toHaveLength(1)
  expect((await fetch(synced[0].url)).headers.get('content-type')).toBe('image/svg+xml')
})

test('RetroAchievements offers games that nobody has linked yet, the likeliest first', async () => {
  // The limit is meant to bring the whole library in one page, so that no free game is missed.
  const library = (await service.get('/account/user-games', { limit: 1000 }, 'dev-player')).data
  const free = library.filter(({ game }: { game: { idRa: number | null } }) => game.idRa === null)
  const findMatches = async ({ gameId, game }: { gameId: string; game: { title: string } }) => {
    const answer = await service.call('POST', `/account/games/${gameId}/retroachievements/matches`, {
      body: { query: game.title },
    })
    return answer.body.results[0].matches
  }
  // Which games are free depends on the starting data, so the loop looks for one whose best match
  // scores a full 100, links it and stops there.
  for (const userGame of free) {
    const [match] = await findMatches(userGame)
    if (match?.score !== 100) continue
    const body = { raDbId: match.targetId }
    await service.call('POST', `/account/games/${userGame.gameId}/retroachievements/confirm-link`, { body })
    expect(await service.get(`/account/games/${userGame.gameId}`)).toMatchObject({
      idRa: Number(match.targetId),
      hasRetroachievements: true,
    })
    // Once linked, the target is offered to nobody again, not even to the game that has it.
    expect(await findMatches(userGame)).not.toContainEqual(expect.objectContaining({ targetId: match.targetId }))
    return
  }
  // Reached only if no game qualified; without it the test would pass with nothing checked.
  expect.fail('no game of the library is waiting for its link')
})

test('a player’s pictures wait for review, and only their sender takes them back', async () => {
  const gameId = await gameIdOf('NES', 'Metroid')
  const path = `/account/games/${gameId}/assets`
  const fields = { type: 'LOGO', region: 'JP', label: 'Mine' }
  // SVG text sent under a PNG name and type, with a field set that is accepted for the real
  // picture below.
  expect((await upload(`${path}/upload`, Buffer.from('<svg onload="x"/>'), fields)).status).toBe(400)
  expect((await upload(`${path}/upload`, PNG, { type: 'VIRUS' })).status).toBe(400)
  const { body: asset } = await upload(`${path}/upload`, PNG, fields)
  expect(asset).toMatchObject({ ...fields, enabled: false, gameId })
  const game = await service.get(`/account/games/${gameId}`)
  // The waiting picture is already listed among the assets with its sender, yet it does not become
  // the logo of the game.
  expect(game.assets).toContainEqual(expect.objectContaining({ id: asset.id, userId: asset.userId }))
  expect(game.urlLogo).not.toBe(asset.url)
  // Tried while the picture still exists, so the 403 is about the player and not about a missing
  // picture.
  expect((await service.call('DELETE', `${path}/${asset.id}`, { token: 'dev-player' })).status).toBe(403)
  expect((await service.call('DELETE', `${path}/${asset.id}`)).status).toBe(200)
  // Taking the picture back removes the file too, not only its record.
  expect((await fetch(asset.url)).status).toBe(404)
})

test('own covers come from uploads and from our own media, never from any other address', async () => {
  const gameId = await gameIdOf('NES', 'Metroid')
  const path = `/account/user-games/${gameId}`
  const own = await upload(`${path}/custom-asset`, PNG, { assetKind: 'frontCoverPortrait' })
  const cover = own.body.urlFrontCoverPortrait
  expect(cover).toMatch(/\/users\/[^/]+\/[^/]+\/frontCoverPortrait\.png$/)
  // The upload is served byte for byte as it was sent.
  expect(Buffer.from(await (await fetch(cover)).arrayBuffer())).toEqual(PNG)

  const [{ id }] = await service.get('/account/steam-grid-db/search', { q: 'metroid' })
  const pages = await Promise.all(
    [0, 1, 2].map((page) => service.get(`/account/steam-grid-db/games/${id}/logos`, { page })),
  )
  // Pages count from 0; one past the end is an empty list and not an error.
  expect(pages.map((page) => page.length > 0)).toEqual([true, true, false])
  const choose = (imageUrl: string) =>
    service.call('POST', `${path}/steam-grid-asset`, { body: { imageUrl, assetKind: 'logo' } })
  // A foreign host with a path like ours, our own origin with a path that climbs out of /media,
  // and a local file: neither a matching path nor a matching origin is enough alone.
  for (const address of ['http://10.0.0.1/media/a.png', `${service.origin}/media/../storage/x`, 'file:///etc/passwd'])
    expect((await choose(address)).status).toBe(400)
  // Choosing a logo leaves the cover uploaded above in place, as each kind is kept separately.
  expect((await choose(pages[1][0].url)).body).toMatchObject({
    urlLogo: pages[1][0].url,
    urlFrontCoverPortrait: cover,
  })
})

test('a generated cover is worked on for a while and then stands in the library', async () => {
  const gameId = await gameIdOf('SNES', 'Super Metroid')
  const path = `/account/user-games/${gameId}`
  const generate = async (sourceImage: string, token = 'dev-admin') => {
    const body = { mode: 'edit', prompt: 'more stars', sourceImage }
    return service.call('POST', `${path}/portrait-ai/generate`, { body, token })
  }
  const source = `${service.origin}/media/cover/${gameId}.svg`
  expect((await generate(source, 'dev-player')).status).toBe(403)
  // The second source is accepted as a job too and fails only when it is worked on, so the caller
  // learns of it from the status.
  const jobs = [await generate(source), await generate('http://10.0.0.1/cover.png')].map(({ body }) => body.jobId)
  const statuses = () =>
    Promise.all(jobs.map((id) => service.get(`/account/user-ai-generation/jobs/${id}`, {}, 'dev-admin')))
  expect(await statuses()).toMatchObject([{ status: 'PENDING' }, { status: 'PENDING' }])
  // Job progress follows the service's clock, so ten seconds pass here without any waiting.
  clock = new Date(clock.getTime() + 10_000)
  const [done, failed] = await statuses()
  expect(failed).toMatchObject({ status: 'FAILED', errorMessage: expect.any(String) })
  // The finished picture is put into the library without a further request.
  expect((await service.get(path, {}, 'dev-admin')).urlFrontCoverPortrait).toBe(done.resultUrl)
  expect((await fetch(done.resultUrl)).status).toBe(200)
  // The job belongs to dev-admin; for another caller it does not exist.
  expect((await service.call('GET', `/account/user-ai-generation/jobs/${jobs[0]}`)).status).toBe(404)
})
