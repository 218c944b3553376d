import { expect, test } from 'vitest'
import { ipcStandIn, ipcStandInCheck } from './ipcStandIn'

test('a prepared call is answered and recorded, any other fails the test', async () => {
  const core = ipcStandIn({ apiLocalStorage: { get: (key) => `${key} stored` }, 'is-full-screen': () => true })
  expect(await ipc.apiLocalStorage.get('APP_SETTINGS')).toBe('APP_SETTINGS stored')
  expect(await ipc.windowControls.isFullScreen()).toBe(true)
  expect(core.callsOf('apiLocalStorage', 'get')).toEqual([['APP_SETTINGS']])

  await ipc.apiLocalStorage.remove('TOKEN').catch(() => 'caught by the screen')
  expect(ipcStandInCheck).toThrow('apiLocalStorage.remove')
})

test('events reach the page until it stops listening', () => {
  const core = ipcStandIn()
  const heard: unknown[][] = []
  const end = ipc.windowControls.onToastMessage((...values) => heard.push(values))
  core.emit('toastMessage', 'success', 'Saved')
  end()
  core.emit('toastMessage', 'error', 'Too late')
  expect(heard).toEqual([['success', 'Saved']])
})
