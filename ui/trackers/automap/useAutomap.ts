import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { SystemCodeType } from '../../../common/enumerations'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { accountStoreRegister } from '../../state/account/accountStores'
import { canAuthorChallenges } from '../../state/account/permissions'
import { closeFlushRegister } from '../../state/files/closeFlushes'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import type { Size } from '../../webEmulator/session/screenGeometry'
import type { AutomapGame } from './AutomapDraft'
import { type AutomapEmulator, type AutomapPlace, AutomapRecorder, type AutomapState } from './AutomapRecorder'

/**
 * The recorder of the game that runs or ran last. The debug tools show a tracker a second time, and both record one map.
 */
let running: { emulator: AutomapEmulator; recorder: AutomapRecorder; viewCount: number } | null = null

function recorderEnd() {
  running?.recorder.end()
  running = null
}
accountStoreRegister(recorderEnd)
closeFlushRegister(async () => running?.recorder.draft.flush())

function recorderOpen(emulator: AutomapEmulator, game: AutomapGame) {
  if (running?.emulator !== emulator || running.recorder.game.gameId !== game.gameId) {
    // Rooms of the last game that could not be stored when it ended.
    void running?.recorder.draft.flush()
    recorderEnd()
    running = { emulator, recorder: new AutomapRecorder(emulator, game), viewCount: 0 }
  }
  const opened = running
  opened.viewCount++
  const close = async () => {
    if (--opened.viewCount > 0) return
    opened.recorder.follow(null)
    await opened.recorder.draft.flush()
    // An ended game would otherwise keep its core's memory. Unsaved rooms get another chance when the program closes.
    if (running === opened && emulator.getStatus() === 'terminated' && !opened.recorder.draft.hasUnsaved) recorderEnd()
  }
  return { recorder: opened.recorder, close }
}

interface AutomapOptions {
  /** Null in a preview. */
  emulator: AutomapEmulator | null
  /** Null while the game's memory tells no place. */
  place: AutomapPlace | null
  regionKey?: string
  label: string
  cell: Size
}

export interface Automap extends AutomapState {
  recorder: AutomapRecorder
}

const stateless = createStore(() => null)

/** Records the map of the running game. Null for players who are no authors, and in previews. */
export function useAutomap({ emulator, place, regionKey = 'automap', label, cell }: AutomapOptions): Automap | null {
  const { userId, userType, betaFeatures } = useAuth()
  const canRecord = canAuthorChallenges(betaFeatures, userType)
  const gameId = useGameDetailsStore((state) => state.game?.id)
  const systemCode = useGameDetailsStore((state) => state.userGame?.systemCode) ?? SystemCodeType.NES
  const [recorder, setRecorder] = useState<AutomapRecorder | null>(null)
  const { width, height } = cell
  // biome-ignore lint/correctness/useExhaustiveDependencies: another account gets a recorder of its own.
  useEffect(() => {
    if (!canRecord || !emulator || !gameId) return
    const game = { gameId, systemCode, regionKey, label, cell: { width, height } }
    const { recorder, close } = recorderOpen(emulator, game)
    setRecorder(recorder)
    return () => {
      setRecorder(null)
      void close()
    }
  }, [canRecord, userId, emulator, gameId, systemCode, regionKey, label, width, height])
  const { roomId, x, y } = place ?? {}
  useEffect(() => {
    const isKnown = roomId !== undefined && x !== undefined && y !== undefined
    recorder?.follow(isKnown ? { roomId, x, y } : null)
  }, [recorder, roomId, x, y])
  const state = useStore(recorder?.store ?? stateless) as AutomapState | null
  return recorder && state && { recorder, ...state }
}
