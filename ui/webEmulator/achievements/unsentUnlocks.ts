// Unlocks that the RetroAchievements site has not confirmed. Each lies on the disk from the moment that the core
// reports it, so that neither a silent site nor a crash costs the player what he has earned. It is sent again when the
// same RetroAchievements user starts the same game.
import pLimit from 'p-limit'
import { StorageKey } from '../../../common/enumerations'
import { toastError } from '../../kit/AppToasts'
import { accountGuard } from '../../state/account/accountStores'
import { onRaAwardExchange, onRaSession, type RaAwardExchange, type RaSession } from '../session/RaRequestObserver'
import type { RunningRaGame } from './useRunningRaGame'

type UnsentUnlock = Omit<RaAwardExchange, 'outcome'>

/** Answers that are under way when a game ends usually arrive within this time. */
const ANSWER_WAIT_MS = 3000

const keyOf = ({ fields }: UnsentUnlock) => [fields.u, fields.a, fields.h].join(' ').toLowerCase()

const oneStoring = pLimit(1)
/** Unlocks of the running game that the site has not confirmed. `isKept`: they are on the disk. */
const unconfirmed = new Map<string, { unlock: UnsentUnlock; isKept: boolean }>()
const sentAgain = new Set<string>()
let isWatching = false

const storedGet = async () =>
  ((await ipc.apiLocalStorage.get(StorageKey.RA_UNLOCKS_UNSENT)) as UnsentUnlock[] | undefined) ?? []

/** Adds an unlock to the stored list, or removes it. */
const store = (unlock: UnsentUnlock, isUnsent: boolean) =>
  oneStoring(async () => {
    const others = (await storedGet()).filter((other) => keyOf(other) !== keyOf(unlock))
    await ipc.apiLocalStorage.set(StorageKey.RA_UNLOCKS_UNSENT, isUnsent ? [...others, unlock] : others)
  })

const failureLog = (error: unknown) => console.error('[RA] The list of unsent unlocks cannot be stored:', error)

/** Follows what the running cores report to the site, from the first game on. */
export function unsentUnlocksWatch(): void {
  if (isWatching) return
  isWatching = true
  onRaAwardExchange(exchangeFollow)
  onRaSession((session) => void unlocksSendAgain(session).catch(failureLog))
}

function exchangeFollow({ outcome, ...unlock }: RaAwardExchange) {
  const key = keyOf(unlock)
  if (outcome === 'asked' && !unconfirmed.has(key)) {
    const entry = { unlock, isKept: false }
    unconfirmed.set(key, entry)
    store(unlock, true).then(() => {
      entry.isKept = true
    }, failureLog)
  }
  // The site also refuses when only the session has expired. A refusal in the next session is final.
  if (outcome === 'accepted' || (outcome === 'refused' && sentAgain.has(key))) {
    if (outcome === 'refused') toastError('RetroAchievements refuses an achievement that you earned earlier.')
    unconfirmed.delete(key)
    sentAgain.delete(key)
    store(unlock, false).catch(failureLog)
  }
}

async function unlocksSendAgain({ address, username, token, gameHash }: RaSession) {
  const isOfGame = ({ fields }: UnsentUnlock) =>
    fields.u?.toLowerCase() === username.toLowerCase() && (fields.m ?? '') === gameHash
  const unlocks = (await oneStoring(storedGet)).filter((unlock) => isOfGame(unlock) && !unconfirmed.has(keyOf(unlock)))
  for (const unlock of unlocks) {
    sentAgain.add(keyOf(unlock))
    const body = new URLSearchParams({ ...unlock.fields, t: token })
    // `onRaAwardExchange` reports the outcome, as for the core's own requests.
    await fetch(address, { method: 'POST', body }).catch(() => undefined)
  }
}

/** Tells the player, when a game has ended, which of its unlocks the site has not confirmed. */
export async function unsentUnlocksTell({ title, achievements = [] }: Pick<RunningRaGame, 'title' | 'achievements'>) {
  const keys = [...unconfirmed.keys()]
  if (keys.length === 0) return
  const isCurrentAccount = accountGuard()
  await new Promise((resolve) => setTimeout(resolve, ANSWER_WAIT_MS))
  const unsent = keys.flatMap((key) => unconfirmed.get(key) ?? [])
  for (const key of keys) unconfirmed.delete(key)
  if (unsent.length === 0 || !isCurrentAccount()) return
  const ids = new Set(unsent.map(({ unlock }) => unlock.raAchievementId))
  const known = achievements.find(({ raAchievementId }) => ids.has(raAchievementId))
  const [what, has, is] =
    ids.size === 1
      ? [known ? `The achievement "${known.title}"` : 'An achievement', 'has', 'It is']
      : [`${ids.size} achievements`, 'have', 'They are']
  const isKept = unsent.every((entry) => entry.isKept)
  toastError(
    isKept
      ? `${what} ${has} not reached RetroAchievements yet. ${is} kept on this computer and sent when you next start ${title}.`
      : `${what} ${has} not reached RetroAchievements, and could not be kept on this computer.`,
  )
}
