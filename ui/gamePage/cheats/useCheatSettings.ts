import pLimit from 'p-limit'
import { useState } from 'react'
import { RegionType, type SystemCodeType } from '../../../common/enumerations'
import type { GameCheat, GameCheatSetting, Id } from '../../../common/records'
import { apiListOrThrow, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { toastError } from '../../kit/AppToasts'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

interface CheatsKey {
  gameId: Id
  systemCode: SystemCodeType
}

const cheatsLoader = keyedLoaderCreate(
  '[CheatsDialog] The cheats were not loaded',
  async ({ gameId, systemCode }: CheatsKey): Promise<GameCheat[]> => {
    const answer = await ipc.apiVantor.gameCheatForLaunchGet({ gameId, systemCode, region: RegionType.UNKNOWN })
    const cheats = apiListOrThrow(answer, 'The service did not send the cheats.')
    return cheats.filter(({ kind }) => kind === 'CHEAT' || kind === 'PATCH')
  },
)

const namesOf = (names: readonly string[] | null | undefined): string[] =>
  (names ?? []).map((name) => name.trim()).filter(Boolean)

/** The names of the groups that are on. */
export function selectedGroupsGet(
  cheat: Pick<GameCheat, 'userEnabled' | 'enabledGroupsJson' | 'disabledGroupsJson'> & {
    entries?: Pick<GameCheat['entries'][number], 'description'>[]
  },
): Set<string> {
  if (cheat.userEnabled !== true) return new Set()
  const enabled = namesOf(cheat.enabledGroupsJson)
  if (enabled.length) return new Set(enabled)
  const disabled = namesOf(cheat.disabledGroupsJson)
  return new Set(
    namesOf(cheat.entries?.map(({ description }) => description)).filter((name) => !disabled.includes(name)),
  )
}

type Choice = Pick<GameCheatSetting, 'enabled' | 'enabledGroupsJson'>

/** The cheat sets of a game, and what the player switches on. Each switch is stored at once. */
export function useCheatSettings(key: CheatsKey | null) {
  const loaded = useLoaded(cheatsLoader, key)
  // Changes are stored one after the other: each holds the whole choice for its set, and the last one has to win.
  const [oneStoring] = useState(() => pLimit(1))

  const cheatSet = (cheat: GameCheat) => {
    const cheats = cheatsLoader.stateGet(key!).value ?? []
    cheatsLoader.valueSet(
      key!,
      cheats.map((held) => (held.id === cheat.id ? cheat : held)),
    )
  }

  const store = (cheat: GameCheat, { enabled, enabledGroupsJson }: Choice, failure: string) => {
    const changed = { ...cheat, userEnabled: enabled, enabledGroupsJson, disabledGroupsJson: null }
    cheatSet(changed)
    void oneStoring(async () => {
      try {
        const setting = { gameCheatId: cheat.id, enabled, enabledGroupsJson, disabledGroupsJson: null }
        serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.gameCheatSettingUpsert(key!.gameId, setting)))
      } catch (error) {
        toastError(`${failure}: ${ipcErrorMessage(error)}`)
        // Not when the player has changed the set again: that change stores the whole choice.
        if (cheatsLoader.stateGet(key!).value?.includes(changed)) cheatSet(cheat)
      }
    })
  }

  return {
    ...loaded,
    fileEnabledToggle: (cheat: GameCheat, isOn: boolean) =>
      store(cheat, { enabled: isOn, enabledGroupsJson: null }, 'Failed updating setting'),
    groupEnabledToggle: (cheat: GameCheat, name: string, isOn: boolean) => {
      const selected = selectedGroupsGet(cheat)
      if (isOn) selected.add(name)
      else selected.delete(name)
      const choice = { enabled: selected.size > 0, enabledGroupsJson: [...selected] }
      store(cheat, choice, 'Failed updating group setting')
    },
  }
}
