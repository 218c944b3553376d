/*
 * Puts the rows of systems, emulators and cores into the store, along with one update policy that
 * forces nothing.
 */
import { coreRows, emulatorRows } from '../data/emulators'
import { systemRows } from '../data/systems'
import type { Store } from '../store/Store'

export function systemsSeed(store: Store) {
  // The code of a system serves as its id.
  for (const system of systemRows) store.put('system', { ...system, id: system.code })
  for (const emulator of emulatorRows) store.put('emulator', emulator)
  for (const core of coreRows) store.put('emulatorCore', core)
  store.put('updatePolicy', {
    id: 'VANTOR_DESKTOP',
    forceUpdate: false,
    updateMessage: '',
    currentVersion: '0.0.0',
    requiredVersion: '0.0.0',
  })
}
