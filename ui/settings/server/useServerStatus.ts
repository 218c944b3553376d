import { useCallback, useRef, useState } from 'react'
import type { SignalingStatus } from '../../../common/channel/signalingClient'

const TRIES = 11
const WAIT_MS = 500
const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

interface RefreshOptions {
  checkTurn?: boolean
  logTurn?: boolean
}

/** Log lines about sharing. The log may fail without holding anything up. */
export const webShareLog = (text: string, isGood = true) =>
  ipc.apiLogger.logAdd(isGood ? 'combined' : 'error', `[WebPlay] ${text}`).catch(() => {})

/** The local server, and the connection through which browsers elsewhere ask for games. */
export function useServerStatus() {
  const [server, setServer] = useState({ status: '', message: '' })
  const [signaling, setSignaling] = useState<SignalingStatus | null>(null)
  const [turnProblem, setTurnProblem] = useState<string | null>(null)
  const connectWaits = useRef(0)

  const refresh = useCallback(async ({ checkTurn, logTurn }: RefreshOptions = {}) => {
    const [serverNow, signalingNow] = await Promise.all([
      ipc.apiExpressServer.serverStatusGet(),
      ipc.apiSignalingClient.statusGet(),
    ])
    setServer(serverNow)
    setSignaling(signalingNow)
    if (checkTurn) {
      const { ok, message } = await ipc.apiSignalingClient.turnCredentialsCheck()
      setTurnProblem(ok ? null : message)
      if (logTurn) void webShareLog(`TURN credential check: ${message}`, ok)
    }
    return signalingNow
  }, [])

  /** Waits until the connection stands, for five seconds at most. A later wait ends this one. */
  const connectWait = useCallback(async () => {
    const wait = ++connectWaits.current
    for (let attempt = 1; ; attempt++) {
      const status = await refresh({ checkTurn: attempt === 1 || attempt === TRIES, logTurn: attempt === 1 })
      if (status.connected || attempt === TRIES || wait !== connectWaits.current) return status
      await delay(WAIT_MS)
    }
  }, [refresh])

  return { server, signaling, turnProblem, setTurnProblem, refresh, connectWait }
}
