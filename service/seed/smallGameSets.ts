import { smallGameAchievements } from '../gameFiles/smallGameAchievements'
import type { StoredRaGame } from '../store/curationKinds'
import type { Store } from '../store/Store'
import { demoFileHash } from './demoFiles'

/** Behind the numbers of the achievements that are made up for a game's title. */
const FIRST_PLACE = 51
const FIRST_COLOUR_ID = 901_001
const BADGE = 'vantor-'

/** What such a badge shows; null for other badges. */
export const signsOfBadge = (name: string) => (name.startsWith(BADGE) ? name.slice(BADGE.length) : null)

/** Gives the small games of the demo library what can really be earned in them. */
export function smallGameSetsSeed(store: Store, accountId: string, dataFolder: string) {
  colourGamesAdd(store, accountId, dataFolder)
  for (const game of store.find('raGame')) {
    const set = smallGameAchievements(game.systemCode, game.title)
    // One game is there to have no achievements at all.
    if (!set || !game.achievements.length) continue
    const idOf = (place: number) => game.raGameId * 100 + FIRST_PLACE + place
    const achievements = set.achievements.map(({ sign, ...achievement }, place) => ({
      ...achievement,
      id: idOf(place),
      badgeName: `${BADGE}${sign}`,
    }))
    store.change('raGame', game, {
      achievements: [...game.achievements.filter(({ definition }) => !definition), ...achievements],
      leaderboards: set.leaderboards.map((leaderboard, place) => ({ ...leaderboard, id: idOf(place) })),
    })
  }
}

/** No other part of the starting data makes the site know games of the Game Boy Color. */
function colourGamesAdd(store: Store, accountId: string, dataFolder: string) {
  const files = store.find('userFile', { accountId, systemCode: 'GBC' })
  for (const [index, file] of files.entries()) {
    const game = file.gameId ? store.get('game', file.gameId) : undefined
    const hash = demoFileHash(file, dataFolder)
    if (!game || game.idRa || !hash) continue
    const raGameId = FIRST_COLOUR_ID + index
    const start = { title: 'Off the Couch', description: 'Start your first game.', points: 1 }
    const raGame: StoredRaGame = {
      id: String(raGameId),
      raGameId,
      title: game.title,
      systemCode: 'GBC',
      gameId: game.id,
      isPending: false,
      hashes: [hash],
      achievements: [{ ...start, id: raGameId * 100 + 1, badgeName: `${raGameId}01` }],
    }
    store.put('raGame', raGame)
    store.change('game', game, { idRa: raGameId })
  }
}
