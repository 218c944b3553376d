/*
 * Reads and writes the unlocks of users and works out what they amount to for a game: counts,
 * points, the highest award and the latest date. Unlocks are kept in one record for each user and
 * game, under a key with the user name in lower case, so functions that take a user name accept
 * any spelling of its case. Whether something was earned is decided by earnedTime throughout,
 * which keeps counts, completion and recent lists in agreement.
 */
import type { RaCompletionEntry, RaLookup } from '../../../common/records'
import { systemRows } from '../../data/systems'
import type { RaUnlock, StoredRaGame } from '../../store/curationKinds'
import type { Store } from '../../store/Store'

const systemTitles = new Map(systemRows.map((system) => [system.code, system.title]))

/** The picture of a game on the site's media host. */
export const imageIconOf = ({ raGameId }: { raGameId: number }) => `/Images/${String(raGameId).padStart(6, '0')}.png`

/**
 * Tells two empty cases apart: an unknown game has no raGame and is not pending, while a pending
 * one is named but comes without its achievements.
 */
export function lookupRecord(game: StoredRaGame | undefined): RaLookup {
  if (!game) return { pendingHydration: false, raGame: null, achievements: [] }
  const { raGameId, gameId, title } = game
  return {
    raGameId,
    pendingHydration: game.isPending,
    raGame: { raGameId, gameId, title, imageIcon: imageIconOf(game) },
    achievements: game.isPending
      ? []
      : game.achievements.map(({ id, title, description, points, badgeName }) => ({
          raAchievementId: id,
          title,
          description,
          points,
          badgeName,
        })),
  }
}

/**
 * json_each turns the hash list inside the stored game into rows, so any hash of a game finds it.
 * Only the searched hash is put in lower case here; stored ones must already be so to match.
 */
export const raGameByHash = (store: Store, hash: string): StoredRaGame | undefined =>
  store.select('raGame', 'raGame r, json_each(r.data, ?) h WHERE h.value = ?', '$.hashes', hash.toLowerCase())[0]

/** User names count in any case. */
const progressId = (raUsername: string, raGameId: number) => `${raUsername.toLowerCase()} ${raGameId}`

/**
 * The keys are achievement ids.
 */
export type Unlocks = Record<string, RaUnlock>

export const unlocksGet = (store: Store, raUsername: string, raGameId: number): Unlocks =>
  store.get('raProgress', progressId(raUsername, raGameId))?.unlocks ?? {}

/**
 * Replaces the whole set for this game. An empty set removes the record instead, and unlocksGet
 * then reads it as an empty object again.
 */
export function unlocksPut(store: Store, raUsername: string, raGameId: number, unlocks: Unlocks) {
  const id = progressId(raUsername, raGameId)
  if (Object.keys(unlocks).length)
    store.put('raProgress', { id, raUsername: raUsername.toLowerCase(), raGameId, unlocks })
  else store.remove('raProgress', id)
}

/** A hardcore unlock counts as a plain one, too. */
export const earnedTime = (unlock: RaUnlock | undefined) => unlock?.earnedAt ?? unlock?.earnedAtHardcore ?? null

/**
 * A hardcore unlock is in both numbers: of 10 achievements, 3 earned plainly and 2 only in
 * hardcore give 5 and 2. Unlocks of achievements that the game does not list are not counted.
 */
export const countsOf = (game: StoredRaGame, unlocks: Unlocks) => ({
  numAchievements: game.achievements.length,
  numAwardedToUser: game.achievements.filter(({ id }) => earnedTime(unlocks[id])).length,
  numAwardedToUserHardcore: game.achievements.filter(({ id }) => unlocks[id]?.earnedAtHardcore).length,
})

/**
 * The tests run from the highest award down, and the first that fits wins, so the order matters.
 * The ending achievement is looked at only when the set is incomplete; a game that marks none
 * gives null.
 */
function awardOf(game: StoredRaGame, unlocks: Unlocks): RaCompletionEntry['highestAwardKind'] {
  const { numAchievements, numAwardedToUser, numAwardedToUserHardcore } = countsOf(game, unlocks)
  if (numAwardedToUserHardcore === numAchievements) return 'mastered'
  if (numAwardedToUser === numAchievements) return 'completed'
  const ending = unlocks[game.achievements.find((achievement) => achievement.isEnding)?.id ?? '']
  if (ending?.earnedAtHardcore) return 'beaten-hardcore'
  return ending?.earnedAt ? 'beaten-softcore' : null
}

/**
 * The latest date is the last one after sorting as text, which is right as long as all times share
 * one ISO format.
 */
export function completionRecord(game: StoredRaGame, unlocks: Unlocks): RaCompletionEntry {
  const earned = game.achievements.filter(({ id }) => earnedTime(unlocks[id]))
  const counts = countsOf(game, unlocks)
  return {
    gameId: game.raGameId,
    title: game.title,
    imageIcon: imageIconOf(game),
    consoleName: systemTitles.get(game.systemCode) ?? game.systemCode,
    numAwarded: counts.numAwardedToUser,
    numAwardedHardcore: counts.numAwardedToUserHardcore,
    maxPossible: counts.numAchievements,
    pointsEarned: earned.reduce((sum, { points }) => sum + points, 0),
    highestAwardKind: awardOf(game, unlocks),
    mostRecentAwardedDate:
      earned
        .map(({ id }) => earnedTime(unlocks[id])!)
        .sort()
        .at(-1) ?? null,
  }
}

export interface EarnedAchievement {
  id: number
  title: string
  description: string
  badgeName: string
  points: number
  /**
   * The plain time if there is one, otherwise the hardcore time.
   */
  earnedAt: string
  gameTitle: string
}

/** What a user has earned after a time, newest first. */
export function earnedSince(store: Store, raUsername: string, since: Date): EarnedAchievement[] {
  // The limit is made into ISO text because stored times are compared as text, without parsing.
  const start = since.toISOString()
  return store
    .find('raProgress', { raUsername: raUsername.toLowerCase() })
    .flatMap(({ raGameId, unlocks }) => {
      // Looks through the unlocks first, so a game is read only if at least one of them falls into
      // the period.
      const isRecent = Object.values(unlocks).some((unlock) => (earnedTime(unlock) ?? '') >= start)
      const game = isRecent ? store.get('raGame', String(raGameId)) : undefined
      return (game?.achievements ?? []).flatMap(({ id, title, description, badgeName, points }) => {
        const earnedAt = earnedTime(unlocks[id])
        // The check above holds for the game as a whole; its older unlocks still have to be left
        // out one by one.
        const isWanted = earnedAt && earnedAt >= start
        return isWanted ? { id, title, description, badgeName, points, earnedAt, gameTitle: game!.title } : []
      })
    })
    .sort((a, b) => b.earnedAt.localeCompare(a.earnedAt) || a.id - b.id)
}
