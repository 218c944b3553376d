/*
 * Checks that a call through `RequestChannel` reaches the bound service, and that each kind of
 * failure gives its exact text. Only `apiAuth` has a service, which leaves the other groups to
 * show the failures.
 */
import { expect, test } from 'vitest'
import { RequestChannel } from './RequestChannel'

class Service {
  /**
   * Read through `this`, so the test also fails if the method is called detached from its service.
   */
  private readonly greeting = 'hello'
  greet(...names: unknown[]) {
    return [this.greeting, ...names]
  }
  async fail() {
    throw new Error('no luck')
  }
}
/**
 * The methods are inherited, so finding them needs the prototype chain.
 */
class LongerService extends Service {}

const channel = new RequestChannel()
channel.groupsBind({ apiAuth: new LongerService() })

test('a call reaches the bound service with its values as they came', async () => {
  expect(await channel.onInvoke('apiAuth', ['greet', 1, null, undefined])).toEqual(['hello', 1, null, undefined])
})

test.each([
  ['apiAuth', 'fail', "Error invoking remote method 'apiAuth': Error: no luck"],
  ['apiAuth', 'logout', "Error invoking remote method 'apiAuth': Error: Method logout not found on AuthApi"],
  ['apiAuth', 'constructor', "Error invoking remote method 'apiAuth': Error: Method constructor not found on AuthApi"],
  ['apiAuth', '__proto__', "Error invoking remote method 'apiAuth': Error: Method __proto__ not found on AuthApi"],
  ['apiAuth', 'toString', "Error invoking remote method 'apiAuth': Error: Method toString not found on AuthApi"],
  [
    'apiSteam',
    'findSteamPath',
    "Error invoking remote method 'apiSteam': Error: Method findSteamPath not found on SteamApi",
  ],
  [
    'apiJobAutomation',
    'x',
    "Error invoking remote method 'apiJobAutomation': Error: No handler registered for 'apiJobAutomation'",
  ],
])('%s %s fails and says why', async (group, method, message) => {
  // Given an `Error`, `toThrow` compares the whole message; a string would match a part.
  await expect(channel.onInvoke(group, [method])).rejects.toThrow(new Error(message))
})
