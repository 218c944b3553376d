/*
 * Lists the systems, describes one of them and hands out its system files. The list is read once
 * in sort order and then arranged in two more ways, by manufacturer and by whether the player has
 * files there. File addresses are signed for each request.
 */
import type { SystemFile } from '../../common/records'
import { endpoint } from '../http/endpoint'
import { notFound } from '../http/Refusal'
import { systemsAll } from './systems'

export const systemEndpoints = [
  // One answer for two readers: the sidebar takes all systems, the daily clean-up those in which the player has files.
  endpoint('GET /account/systems', ({ account, store }) => {
    const systems = systemsAll(store)
    const systemsGrouped: Record<string, typeof systems> = {}
    for (const system of systems) {
      // Systems without a manufacturer share the group OTHER.
      const maker = system.manufacturer ?? 'OTHER'
      systemsGrouped[maker] ??= []
      systemsGrouped[maker].push(system)
    }
    const used = new Set(
      store
        .rows<{ code: string }>(
          `SELECT s.id AS code FROM system s
           WHERE EXISTS (SELECT 1 FROM userFile f WHERE f.accountId = ? AND f.systemCode = s.id)`,
          account.id,
        )
        .map((row) => row.code),
    )
    // Filtering the sorted list keeps its order. The total counts these systems, not all of them.
    const data = systems.filter((system) => used.has(system.code))
    return { systems, systemsGrouped, data, total: data.length }
  }),

  endpoint('GET /account/systems/{systemCode}', ({ params, store }) => {
    const system = store.get('system', params.systemCode)
    if (!system) throw notFound('System')
    // The id is dropped as in systemsAll, so a single system has the same shape as one in the
    // list.
    const { id: _, ...answer } = system
    return answer
  }),

  endpoint('GET /account/systems/{systemCode}/files', ({ params, store, addresses }): SystemFile[] =>
    store.find('systemFile', { systemCode: params.systemCode }).map(({ id, file, fileExtension }) => ({
      id,
      url: addresses.signed('bios', id, file.split('/').at(-1)!),
      file,
      fileExtension,
    })),
  ),
]
