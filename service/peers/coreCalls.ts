/*
 * Answers the calls of an emulator core from the service's own store, without any session state. A
 * login gives out a token computed from the name, and later calls are checked by computing it
 * again. `coreCall` tries the operations in a fixed order: login comes before the token check,
 * awards and leaderboard entries find their game through their own ids, and the rest need a game
 * named by id or hash. Unlocks are read, changed and written back as a whole for one player and
 * game, which `unlockRemove` does as well.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { earnedTime, imageIconOf, raGameByHash, unlocksGet, unlocksPut } from '../endpoints/retroAchievements/raGames'
import { secretHash } from '../endpoints/session/accounts'
import type { SiteRequest } from '../http/ServiceServer'
import type { StoredRaGame } from '../store/curationKinds'

/** How the site numbers the consoles of the demo games. */
const consoleIds: Partial<Record<SystemCodeType, number>> = {
  GENESIS: 1,
  N64: 2,
  SNES: 3,
  GB: 4,
  GBA: 5,
  GBC: 6,
  NES: 7,
  SMS: 11,
  PS1: 12,
}

/**
 * `Status` is sent in the body and also becomes the HTTP status of the response.
 */
interface Failure {
  Success: false
  Status: number
  Code: string
  Error: string
}
type Answer = Failure | ({ Success: true } & Record<string, unknown>)

const refused = (Status: number, Code: string, text: string): Failure => ({ Success: false, Status, Code, Error: text })

/**
 * Rounds down to whole seconds, so a time 90.5 seconds after the epoch gives 90. Null would give
 * NaN, and the callers pass only times that are set.
 */
const seconds = (time: string | null) => Math.floor(Date.parse(time ?? '') / 1000)
/**
 * Lower case makes the different spellings of a name share one token.
 */
const tokenOf = ({ addresses }: SiteRequest, name: string) =>
  addresses.signature(`retroachievements ${name.toLowerCase()}`, 0).slice(0, 16)

/** Accepts the same pair of name and key as the program's account page. */
export const userSignIn = ({ store }: SiteRequest, name: string, key: string): boolean =>
  store.get('setting', `raKey:${name.toLowerCase()}`)?.value === secretHash(key)

/**
 * `json_each` turns the achievements array of each game into rows, so the game is found by an id
 * inside its JSON; no match gives undefined.
 */
const gameOfAchievement = ({ store }: SiteRequest, achievementId: number): StoredRaGame | undefined =>
  store.select(
    'raGame',
    `raGame r, json_each(r.data, '$.achievements') a WHERE json_extract(a.value, '$.id') = ?`,
    achievementId,
  )[0]

export function unlockRemove(request: SiteRequest, name: string, achievementId: number): boolean {
  const game = gameOfAchievement(request, achievementId)
  const unlocks = game && unlocksGet(request.store, name, game.raGameId)
  // Covers an unknown achievement and one that the player has not unlocked.
  if (!unlocks?.[achievementId]) return false
  const { [achievementId]: _taken, ...left } = unlocks
  unlocksPut(request.store, name, game!.raGameId, left)
  return true
}

/** Answers one call of an emulator core. All calls go to one address; the parameter `r` names the operation. */
export function coreCall(request: SiteRequest): Answer {
  const { store, url, body, now, addresses } = request
  const text = (name: string) => body.text(name) ?? url.searchParams.get(name) ?? ''
  const name = text('u')
  const isKnown = text('t') === tokenOf(request, name)
  // Added up from the stored progress at each call, so it must run after `unlocksPut` to count a
  // new award. With 5 and 10 points earned and 25 not, it gives 15.
  const score = () =>
    store.find('raProgress', { raUsername: name.toLowerCase() }).reduce((sum, progress) => {
      const game = store.get('raGame', String(progress.raGameId))
      const earned = game?.achievements.filter(({ id }) => earnedTime(progress.unlocks[id])) ?? []
      return sum + earned.reduce((points, achievement) => points + achievement.points, 0)
    }, 0)

  if (text('r') === 'login2') {
    // A valid token is enough to log in again without the key.
    if (!isKnown && !userSignIn(request, name, text('p')))
      return refused(401, 'invalid_credentials', 'Invalid user/password combination. Please try again.')
    return { Success: true, User: name, Token: tokenOf(request, name), Score: score(), SoftcoreScore: 0, Messages: 0 }
  }
  if (!isKnown) return refused(401, 'expired_token', 'The access token has expired. Please log in again.')

  if (text('r') === 'awardachievement') {
    const id = Number(text('a'))
    const game = gameOfAchievement(request, id)
    if (!game) return refused(404, 'not_found', 'Unknown achievement.')
    const unlocks = unlocksGet(store, name, game.raGameId)
    const time = now.toISOString()
    const known = unlocks[id]
    // The first time of each kind is kept. An unlock at 10:00 and a hardcore one at 11:00 give
    // `earnedAt` 10:00 and `earnedAtHardcore` 11:00, and further calls change neither; a hardcore
    // unlock that comes first sets both.
    unlocks[id] = {
      earnedAt: known?.earnedAt ?? time,
      earnedAtHardcore: known?.earnedAtHardcore ?? (text('h') === '1' ? time : null),
    }
    unlocksPut(store, name, game.raGameId, unlocks)
    const left = game.achievements.filter((achievement) => !earnedTime(unlocks[achievement.id])).length
    return { Success: true, AchievementID: id, AchievementsRemaining: left, Score: score(), SoftcoreScore: 0 }
  }

  if (text('r') === 'submitlbentry') {
    const board = store
      .find('raGame')
      .flatMap(({ leaderboards = [] }) => leaderboards)
      .find(({ id }) => id === Number(text('i')))
    if (!board) return refused(404, 'not_found', 'Unknown leaderboard.')
    const id = `raScore:${name.toLowerCase()} ${board.id}`
    const score = Number(text('s'))
    // Without a stored value the score stands for the best, so a first entry is stored as it is.
    // With 900 stored and 850 sent, a board where lower is better keeps 850, others 900.
    const best = Number(store.get('setting', id)?.value ?? score)
    const bestScore = board.isLowerBetter ? Math.min(best, score) : Math.max(best, score)
    store.put('setting', { id, value: String(bestScore) })
    return { Success: true, Response: { Score: score, BestScore: bestScore } }
  }

  // From here on every operation needs a known game, `ping` included.
  const game = store.get('raGame', text('g')) ?? (text('m') ? raGameByHash(store, text('m')) : undefined)
  if (!game) return refused(404, 'not_found', 'Unknown game.')
  const unlocks = unlocksGet(store, name, game.raGameId)
  if (text('r') === 'startsession') {
    // The empty array drops an unlock without a time in that field, so a softcore unlock is
    // missing from `HardcoreUnlocks`.
    const unlocked = (field: 'earnedAt' | 'earnedAtHardcore') =>
      Object.entries(unlocks).flatMap(([id, unlock]) =>
        unlock[field] ? { ID: Number(id), When: seconds(unlock[field]) } : [],
      )
    const [Unlocks, HardcoreUnlocks] = [unlocked('earnedAt'), unlocked('earnedAtHardcore')]
    return { Success: true, Unlocks, HardcoreUnlocks, ServerNow: seconds(now.toISOString()) }
  }
  // The core sends a `ping` every few minutes while the game runs.
  if (text('r') === 'ping') return { Success: true }
  if (text('r') === 'achievementsets') {
    const ImageIconUrl = addresses.media(imageIconOf(game))
    const achievements = game.achievements.map(({ id, title, description, points, badgeName, definition }) => ({
      ID: id,
      Title: title,
      Description: description,
      Points: points,
      BadgeName: badgeName,
      Flags: 3,
      Type: null,
      Author: 'Vantor',
      Created: 0,
      Modified: 0,
      Rarity: 50,
      RarityHardcore: 25,
      BadgeURL: addresses.media(`/Badge/${badgeName}.png`),
      BadgeLockedURL: addresses.media(`/Badge/${badgeName}_lock.png`),
      // An achievement without a definition gets one that is never true.
      MemAddr: definition ?? '0=1',
    }))
    const leaderboards = (game.leaderboards ?? []).map(({ id, title, definition, isLowerBetter }) => ({
      ID: id,
      Title: title,
      Description: '',
      Mem: definition,
      Format: 'FRAMES',
      LowerIsBetter: isLowerBetter,
      Hidden: false,
    }))
    const shared = { GameId: game.raGameId, Title: game.title, ImageIconUrl }
    const set = {
      ...shared,
      AchievementSetId: game.raGameId,
      Type: 'core',
      Achievements: achievements,
      Leaderboards: leaderboards,
    }
    return {
      Success: true,
      ...shared,
      ConsoleId: consoleIds[game.systemCode] ?? 0,
      RichPresenceGameId: game.raGameId,
      RichPresencePatch: '',
      Sets: [set],
    }
  }
  return refused(400, 'invalid_parameter', 'Unknown request.')
}
