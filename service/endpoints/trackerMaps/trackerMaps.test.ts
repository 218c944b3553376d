/*
 * Runs the map endpoints against a started service, over HTTP. One test walks through the life of
 * a draft, and its steps build on each other: no draft, two refused saves, a first save, then a
 * second one that takes its place. The finished maps are read at the start and compared again at
 * the end.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { PAGE_ORIGIN } from '../../../common/bridge/pageMessages'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'

let service: ServiceForTests
beforeAll(async () => {
  service = await serviceForTests()
})
afterAll(() => service.stop())

/**
 * The upload code recognises pictures by their first bytes, so the file needs real PNG content;
 * its name would not be enough.
 */
const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg==',
  'base64',
)

test('a game has its general map, maps of regions, and one draft that each save replaces', async () => {
  const [{ id: gameId }] = await service.get('/account/games-catalog', { systemCode: 'NES', title: 'Metroid' })
  const map = (kind: string, regionKey?: string) =>
    service.get(`/account/dynamic-bezel-maps/${kind}`, { gameId, ...(regionKey && { regionKey }) })
  const general = await map('resolve')
  expect(general).toMatchObject({ gridCols: 32, gridRows: 32, regions: { length: 5 } })
  expect((await map('resolve', 'brinstar')).regions).toHaveLength(1)
  expect(await map('resolve', 'nowhere')).toEqual({})
  expect((await fetch(general.sourceImageUrl)).headers.get('access-control-allow-origin')).toBe(PAGE_ORIGIN)

  // Sends a grid of two columns and one row, as an author unless another token is given.
  const save = async (cells: object[], token = 'dev-admin') => {
    const body = new FormData()
    const sizes = { gridCols: 2, gridRows: 1, cellWidth: 8, cellHeight: 8, sourceImageWidth: 16, sourceImageHeight: 8 }
    const fields = { gameId, systemCode: 'NES', regionKey: 'automap', label: 'Draft', ...sizes }
    for (const [name, value] of Object.entries(fields)) body.set(name, String(value))
    body.set('cellsJson', JSON.stringify(cells))
    body.set('file', new File([new Uint8Array(PNG)], 'automap.png'))
    return service.call('POST', '/account/dynamic-bezel-maps/automap', { body, token })
  }
  // Has to come before the first successful save. The refused saves after it must leave no draft
  // either.
  expect(await map('automap')).toEqual({})
  expect((await save([{ col: 0, row: 0 }], 'dev-player')).status).toBe(403)
  // Column 2 is the first one outside a grid of two columns.
  expect((await save([{ col: 2, row: 0 }])).status).toBe(400)
  const { body: first } = await save([{ col: 0, row: 0, specialLabel: '10' }])
  const { body: second } = await save([{ col: 1, row: 0, specialLabel: '11' }])
  // The second save keeps the id but replaces the cells, and the first picture is gone while the
  // new one loads.
  expect(second.id).toBe(first.id)
  expect(await map('automap', 'automap')).toEqual(second)
  expect(second.cells).toEqual([{ col: 1, row: 0, specialLabel: '11' }])
  expect((await Promise.all([first, second].map((draft) => fetch(draft.sourceImageUrl)))).map((r) => r.status)).toEqual(
    [404, 200],
  )
  // Draft saves must not show up in the resolved map.
  expect(await map('resolve')).toEqual(general)
})
