import { coreRows } from '../../data/emulators'
import { nesStartCreate } from '../../gameFiles/nesStartCreate'
import type { Store } from '../../store/Store'

const core = coreRows.find((row) => row.os === 'WEB' && row.core.startsWith('fceumm'))!

/**
 * The state from which a challenge starts, or its picture. Those of the starting data are made when somebody asks for
 * the first time: all at once, they would hold up the first start of the service.
 */
export function startingPointGet(store: Store, stateId: string, part: 'state' | 'thumb'): Buffer | undefined {
  const contentId = part === 'state' ? stateId : `${stateId}.thumb`
  const known = store.contentGet(contentId)
  const point = known ? undefined : store.get('startingPoint', stateId)
  const game = point && store.contentGet(point.gameContentId)
  if (!game) return known
  const { state, picture } = nesStartCreate(core.pathCore ?? core.title, game, point.memory)
  store.contentPut(stateId, state)
  store.contentPut(`${stateId}.thumb`, picture)
  return part === 'state' ? state : picture
}
