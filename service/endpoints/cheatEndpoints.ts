/*
 * Serves the cheats of a game together with what the account has switched on. Cheats are shared by
 * everybody, while settings belong to one account and are joined to them by gameCheatId at launch.
 */
import type { GameCheat } from '../../common/records'
import { endpoint } from '../http/endpoint'
import { notFound } from '../http/Refusal'
import { idNew } from '../store/ids'

const settingRecord = <Stored extends { id: string; accountId: string; gameId: string }>({
  id: _,
  accountId: __,
  gameId: ___,
  ...setting
}: Stored) => setting

export const cheatEndpoints = [
  endpoint('GET /account/game-cheats/launch', ({ store, account, query }): GameCheat[] => {
    const gameId = query.textRequired('gameId')
    // The region UNKNOWN is handed on as undefined, so it is never searched for as a region of its
    // own.
    const region = query.text('region')
    const settings = store.find('gameCheatSetting', { accountId: account.id, gameId })
    return store
      .find('gameCheat', {
        gameId,
        systemCode: query.text('systemCode'),
        region: region === 'UNKNOWN' ? undefined : region,
      })
      .map((cheat) => {
        // A cheat that the player never touched has no setting and counts as switched off.
        const setting = settings.find((candidate) => candidate.gameCheatId === cheat.id)
        return {
          ...cheat,
          userEnabled: setting?.enabled ?? false,
          enabledGroupsJson: setting?.enabledGroupsJson ?? null,
          disabledGroupsJson: setting?.disabledGroupsJson ?? null,
        }
      })
  }),

  endpoint('GET /account/game-cheats/settings/{gameId}', ({ store, account, params }) =>
    store.find('gameCheatSetting', { accountId: account.id, gameId: params.gameId }).map(settingRecord),
  ),

  endpoint('PUT /account/game-cheats/settings/{gameId}', ({ store, account, params, body }) => {
    const gameCheatId = body.textRequired('gameCheatId')
    // A cheat that does not exist and one of another game are refused alike.
    if (store.get('gameCheat', gameCheatId)?.gameId !== params.gameId) throw notFound('Cheat set')
    // The id of an earlier setting is used again, so the account keeps one per cheat. Fields left
    // out of the body fall back to false or null, not to their earlier values.
    const known = store.first('gameCheatSetting', { accountId: account.id, gameId: params.gameId, gameCheatId })
    return settingRecord(
      store.put('gameCheatSetting', {
        id: known?.id ?? idNew(),
        accountId: account.id,
        gameId: params.gameId,
        gameCheatId,
        enabled: body.flag('enabled') ?? false,
        enabledGroupsJson: body.list<string>('enabledGroupsJson') ?? null,
        disabledGroupsJson: body.list<string>('disabledGroupsJson') ?? null,
      }),
    )
  }),
]
