import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Game, GameCheat, GameCheatSetting } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { AppToastHost } from '../../kit/AppToasts'
import { accountStoresClear } from '../../state/account/accountStores'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { answerLater } from '../../testing/answerLater'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { CheatsDialog } from './CheatsDialog'
import { selectedGroupsGet } from './useCheatSettings'

const cheat = (id: string, descriptions: string[], fields: Partial<GameCheat> = {}) =>
  ({
    id,
    kind: 'CHEAT',
    title: id,
    region: 'UNKNOWN',
    userEnabled: false,
    entries: descriptions.map((description, index) => ({ index, description })),
    ...fields,
  }) as GameCheat

function dialogOpen(cheats: GameCheat[], answers: IpcAnswers['apiVantor'] = {}, systemCode = 'PS2') {
  const core = ipcStandIn({
    apiVantor: { gameCheatForLaunchGet: () => cheats, gameCheatSettingUpsert: (_, setting) => setting, ...answers },
  })
  useGameDetailsStore.setState({ game: { id: 'game', title: 'Castle', systemCode } as Game })
  render(
    <GamepadProvider>
      <AppToastHost />
      <CheatsDialog isOpen gameId="game" onClose={() => undefined} />
    </GamepadProvider>,
  )
  return { core, sent: () => core.callsOf('apiVantor', 'gameCheatSettingUpsert').map(([, setting]) => setting) }
}

const box = async (name: string) => screen.findByLabelText(name)
const isOn = async (name: string) => (await box(name)).getAttribute('aria-pressed') === 'true'

beforeEach(() => {
  ipcStandIn({ apiLocalStorage: { set: () => undefined } })
  accountStoresClear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

test('of two quick ticks in one set both are stored, one after the other', async () => {
  const first = answerLater<GameCheatSetting>()
  const { core, sent } = dialogOpen([cheat('doors', ['Doors', ' Lives '])], { gameCheatSettingUpsert: first.answer })
  await userEvent.click(await box('Doors'))
  await userEvent.click(await box('Lives'))
  expect(sent()).toHaveLength(1)
  core.answersAdd({ apiVantor: { gameCheatSettingUpsert: (_, setting) => setting } })
  await act(async () => first.resolve({} as GameCheatSetting))
  await waitFor(() =>
    expect(sent()).toEqual([
      { gameCheatId: 'doors', enabled: true, enabledGroupsJson: ['Doors'], disabledGroupsJson: null },
      { gameCheatId: 'doors', enabled: true, enabledGroupsJson: ['Doors', 'Lives'], disabledGroupsJson: null },
    ]),
  )
})

test('a refused change is told and taken back', async () => {
  dialogOpen([cheat('wide', [], { kind: 'PATCH', pnachFileName: 'WIDE.PNACH', userEnabled: true })], {
    gameCheatSettingUpsert: () => ({ statusCode: 403, message: 'Not yours' }),
  })
  expect(await isOn('WIDE')).toBe(true)
  await userEvent.click(await box('WIDE'))
  await screen.findByText('Failed updating setting: Not yours')
  expect(await isOn('WIDE')).toBe(true)
})

test('other systems only list their cheats, and a failed load is no empty list', async () => {
  const { core } = dialogOpen(
    [],
    { gameCheatForLaunchGet: () => ({ statusCode: 500, message: 'Out of order' }) },
    'SNES',
  )
  await screen.findByText('Failed loading cheat settings')
  core.answersAdd({ apiVantor: { gameCheatForLaunchGet: () => [cheat('a', ['Moon jump'], { region: 'EU' })] } })
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  expect((await screen.findByText('Moon jump')).tagName).toBe('P')
  expect(screen.getByRole('tab', { name: 'EU' })).toBeTruthy()
})

test.each([
  [{ userEnabled: true, disabledGroupsJson: ['B'] }, ['A', 'C']],
  [{ userEnabled: true, enabledGroupsJson: [' C ', ''], disabledGroupsJson: ['A'] }, ['C']],
  [{ userEnabled: false, enabledGroupsJson: ['A'] }, []],
])('the setting %j switches on %j', (fields, groups) => {
  expect([...selectedGroupsGet(cheat('x', ['A', 'B', 'C'], fields))]).toEqual(groups)
})
