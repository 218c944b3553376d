import { useCallback, useEffect, useRef, useState } from 'react'
import type { AlertType } from '../kit/AlertBox'
import { ipcErrorMessage, SERVICE_SILENT } from '../state/loader/channelErrors'
import { useAnswerWait } from '../state/loader/useAnswerWait'
import { useWelcomeWizard } from './WelcomeWizardProvider'
import { webEmulatorSetup } from './webEmulatorSetup'

interface SetupProblem {
  type: AlertType
  title: string
  message?: string
}

const SETUP_FAILED = 'Failed to install Vantor emulator or one of its cores.'
const SETUP_SLOW: SetupProblem = {
  type: 'warning',
  title: 'This takes longer than usual.',
  message: 'The installation goes on. You can wait for it, or look after your emulators yourself.',
}

/** A download reports progress several times within this time. */
const PATIENCE_MS = 20_000

/**
 * Installs the in-app emulator when the wizard's first step opens. `progress` must be another text after every report
 * of its jobs.
 */
export function useWebEmulatorSetup(progress: string) {
  const { installComplete, setInstallComplete } = useWelcomeWizard()
  const [failure, setFailure] = useState<SetupProblem | null>(null)
  const attemptLatest = useRef(0)

  const start = useCallback(async () => {
    const attempt = ++attemptLatest.current
    const isLatest = () => attempt === attemptLatest.current
    setFailure(null)
    try {
      await webEmulatorSetup()
      if (isLatest()) setInstallComplete(true)
    } catch (error) {
      console.error('[WelcomeWizard] The in-app emulator could not be set up:', error)
      if (isLatest()) setFailure({ type: 'error', title: SETUP_FAILED, message: ipcErrorMessage(error) })
    }
  }, [setInstallComplete])

  useEffect(() => {
    void start()
    return () => void attemptLatest.current++
  }, [start])

  const isWaiting = !installComplete && failure === null
  const { isGivenUp } = useAnswerWait({
    isWaiting,
    hasFailed: failure !== null,
    attempt: progress,
    onBack: () => failure && void start(),
    isLongWork: true,
  })
  const isSlow = useIsSlow(isWaiting, progress)
  const problem: SetupProblem | null =
    failure ?? (isGivenUp ? { type: 'error', title: SERVICE_SILENT } : isSlow ? SETUP_SLOW : null)
  return { problem, retry: start }
}

/** Whether the install has reported no progress for `PATIENCE_MS`. */
function useIsSlow(isWaiting: boolean, progress: string): boolean {
  const [progressSlow, setProgressSlow] = useState<string | null>(null)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setProgressSlow(progress), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [isWaiting, progress])
  return isWaiting && progress === progressSlow
}
