import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { PictureLoadContext } from '../../kit/covers/PictureLoadContext'

const CHECK_INTERVAL_MS = 30_000
const ANSWER_LIMIT_MS = 3500

export interface AppApiStatus {
  /** Null until the first check has ended. */
  apiIsOnline: boolean | null
  refreshApiStatus(): Promise<void>
}

export const AppApiStatusContext = createContext<AppApiStatus | null>(null)

/** Knows whether the online service can be reached. */
export function AppApiStatusProvider({ children }: { children: ReactNode }) {
  const [apiIsOnline, setApiIsOnline] = useState<boolean | null>(null)
  const [outagesEnded, setOutagesEnded] = useState(0)
  const checkPending = useRef<Promise<void>>(undefined)
  const refreshApiStatus = useCallback(() => {
    // Every failed load asks for a check, and often many fail at once: they share one.
    checkPending.current ??= serviceIsHealthy().then((isHealthy) => {
      checkPending.current = undefined
      setApiIsOnline(isHealthy)
    })
    return checkPending.current
  }, [])

  useEffect(() => {
    void refreshApiStatus()
    const timer = setInterval(refreshApiStatus, CHECK_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [refreshApiStatus])

  useEffect(() => {
    if (apiIsOnline === false) return () => setOutagesEnded((count) => count + 1)
  }, [apiIsOnline])

  const value = useMemo(() => ({ apiIsOnline, refreshApiStatus }), [apiIsOnline, refreshApiStatus])
  const pictureLoad = useMemo(
    () => ({ attempt: outagesEnded, onFail: refreshApiStatus }),
    [outagesEnded, refreshApiStatus],
  )
  return (
    <AppApiStatusContext value={value}>
      <PictureLoadContext value={pictureLoad}>{children}</PictureLoadContext>
    </AppApiStatusContext>
  )
}

async function serviceIsHealthy(): Promise<boolean> {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), ANSWER_LIMIT_MS)
  try {
    const response = await fetch(ipc.healthUrl, { cache: 'no-store', signal: abort.signal })
    return response.ok && (await response.text()).trim().toUpperCase() === 'OK'
  } catch {
    // No connection, no answer in time, or no text: all mean that the service is out of reach.
    return false
  } finally {
    clearTimeout(timer)
  }
}

export function useAppApiStatus(): AppApiStatus {
  const value = useContext(AppApiStatusContext)
  if (!value) throw new Error('useAppApiStatus must be used within an AppApiStatusProvider')
  return value
}
