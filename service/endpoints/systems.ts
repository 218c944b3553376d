/*
 * Reads the systems from the store in sort order, without their record ids, as a list or as a map
 * by code.
 */
import type { SystemCodeType } from '../../common/enumerations'
import type { System } from '../../common/records'
import type { Store } from '../store/Store'

export function systemsAll(store: Store): System[] {
  return store.find('system', {}, { order: 'sortOrder' }).map(({ id: _, ...system }) => system)
}

export function systemsByCode(store: Store): Map<SystemCodeType, System> {
  return new Map(systemsAll(store).map((system) => [system.code, system]))
}
