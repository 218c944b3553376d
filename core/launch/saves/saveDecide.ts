// Which save wins, this computer's or the cloud's. The cloud's saves of a game are gone through from the newest on, until
// one of them decides. PLAY, sending, save states and the scan of saves all go by this table.
import type { Save } from './SaveBook'

// biome-ignore format: a table
const decisions = {
  /** Ours continues from it, or the service stored it before a save that ours continues from. */
  BASE:    { NONE: 'KEEP',    SENT: 'KEEP',       WAITING: 'SEND' },
  /** Ours itself. */
  SAME:    { NONE: 'KEEP',    SENT: 'KEEP',       WAITING: 'ARRIVED' },
  /** An upload of ours that the service stored late: the player has gone on since, or was told that it gave way. */
  LATE:    { NONE: 'LOOK_ON', SENT: 'LOOK_ON',    WAITING: 'LOOK_ON' },
  /** Damaged, gone for good, or of another emulator's kind. */
  NOTHING: { NONE: 'LOOK_ON', SENT: 'LOOK_ON',    WAITING: 'LOOK_ON' },
  /** Its content does not come now. */
  MISSING: { NONE: 'LOOK_ON', SENT: 'LOOK_ON',    WAITING: 'WAIT' },
  /** Another computer's or emulator's. */
  OTHER:   { NONE: 'TAKE',    SENT: 'TAKE',       WAITING: 'SET_ASIDE' },
  /** As `OTHER`, and it cannot continue from ours: it came too soon after it, or the cloud has lost ours. */
  RIVAL:   { NONE: 'TAKE',    SENT: 'SET_ASIDE',  WAITING: 'SET_ASIDE' },
  /** No save of the cloud is left. */
  END:     { NONE: 'KEEP',    SENT: 'KEEP',       WAITING: 'SEND' },
} as const

export type CloudSaveIs = keyof typeof decisions

/**
 * `SET_ASIDE` takes the cloud's save, too, and keeps ours as a copy that the player can put back. `WAIT` sends nothing
 * for now.
 */
export type Decision = (typeof decisions)[CloudSaveIs]['NONE' | 'SENT' | 'WAITING']

/** `ours` is null when this computer has no save of the game. */
export function saveDecide(cloudSaveIs: CloudSaveIs, ours: Pick<Save, 'state'> | null): Decision {
  const column = ours?.state === 'WAITING' || ours?.state === 'SENT' ? ours.state : 'NONE'
  return decisions[cloudSaveIs][column]
}
