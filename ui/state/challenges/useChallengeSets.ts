import { useMemo, useRef, useState } from 'react'
import type { ChallengeSet, Id } from '../../../common/records'
import { type Loaded, useLoaded, useLoadedAll } from '../loader/useLoaded'
import { challengeSetLoader, challengeSetsLoader } from './ChallengeSetsStore'
import { type ChallengeRom, challengeRomFileLoader, challengeRomOf, challengeSetFiles } from './challengeFileResolve'
import { isChallengeSetPublished } from './challengeRules'

/** Long enough that the player can open one page after the other without a request for each set. */
const FRESH_MS = 60_000
const NO_SETS: ChallengeSet[] = []
const setsAll = (sets: ChallengeSet[]) => sets

/**
 * The challenge sets for a screen. Stages and progress are missing from a set until they have been loaded. Whether it can
 * be played follows from the files on this computer, for which each opening of the screen looks again. `pick` takes those
 * sets from the list that the screen shows; it has to be the same function at every call.
 */
export function useChallengeSets(pick: (sets: ChallengeSet[]) => ChallengeSet[] = setsAll): Loaded<ChallengeSet[]> {
  const list = useLoaded(challengeSetsLoader)
  const entries = useMemo(() => pick(list.value ?? NO_SETS), [list.value, pick])
  const details = useLoadedAll(
    challengeSetLoader,
    entries.map(({ id }) => id),
    { maxAgeMs: FRESH_MS },
  )
  const roms = useMemo(() => romsOf(details.states.flatMap(({ value }) => value ?? [])), [details.states])
  const [openedAt] = useState(() => Date.now())
  const files = useLoadedAll(challengeRomFileLoader, roms, { maxAgeMs: Date.now() - openedAt })

  const joined = useRef(new Map<Id, JoinedSet>())
  // biome-ignore lint/correctness/useExhaustiveDependencies: the files are read from their loader.
  const sets = useMemo(
    () =>
      entries.map((entry, at) => {
        const join = challengeSetJoin(entry, details.states[at]?.value, joined.current.get(entry.id))
        joined.current.set(entry.id, join)
        return join.set
      }),
    [entries, details.states, files.states],
  )

  // Where nothing has failed, the loaders' own `retry` loads everything anew.
  const retry = () => {
    if (list.error !== undefined) list.retry()
    if (details.states.some(({ error }) => error !== undefined)) details.retry()
  }
  const missing = details.states.filter(({ value }) => !value)
  const isLoading = list.isLoading || missing.some((state) => state.isLoading)
  const error = list.error ?? missing.find((state) => state.error)?.error
  return { isLoading, error, value: list.value && sets, retry }
}

/** The game files that the sets need, each once. */
function romsOf(sets: ChallengeSet[]): ChallengeRom[] {
  const roms = sets.flatMap(challengesOf).map(challengeRomOf)
  return [...new Map(roms.map((rom) => [JSON.stringify(rom), rom])).values()]
}

const challengesOf = ({ stages }: ChallengeSet) => (stages ?? []).flatMap(({ challenges }) => challenges)

interface JoinedSet {
  /** The objects that `set` was joined from. */
  parts: unknown[]
  set: ChallengeSet
}

/**
 * A listed set with what was loaded of it later. The list is right about what is locked, as it is the one loaded last.
 * The set stays the same object while nothing of it changes: dozens arrive one by one, and each draws only its own card.
 */
function challengeSetJoin(entry: ChallengeSet, details: ChallengeSet | undefined, last?: JoinedSet): JoinedSet {
  const challenges = details ? challengesOf(details) : []
  const fileOf = (rom: ChallengeRom) => challengeRomFileLoader.stateGet(rom).value
  const filesFound = challenges.map((challenge) => fileOf(challengeRomOf(challenge)))
  const parts = [entry, details, ...filesFound.flatMap((file) => [file?.userFileId, file?.isWrongRevision])]
  if (last?.parts.length === parts.length && parts.every((part, at) => part === last.parts[at])) return last
  if (!details) return { parts, set: entry }

  const { stages, progressByStageId, progressByChallengeId } = details
  const set = { ...entry, stages, progressByStageId, progressByChallengeId }
  set.leaderboard ??= details.leaderboard
  const files = challengeSetFiles(challenges, fileOf)
  if (!files) return { parts, set }
  const isOpen = !entry.locked && (isChallengeSetPublished(entry) || entry.playable)
  const playable = isOpen && challenges.length > 0 && files.missingRomHashes.length === 0
  return { parts, set: { ...set, ...files, playable } }
}
