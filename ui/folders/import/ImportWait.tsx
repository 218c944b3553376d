import { useEffect, useState } from 'react'
import { AlertBox } from '../../kit/AlertBox'
import { TextButton } from '../../kit/ComponentKit'
import { ProgressBar } from '../../kit/ProgressBar'
import { useJobRunning } from '../../state/jobs/useJobRunning'

const PATIENCE_MS = 3000

/**
 * The progress of the import's install jobs. A large emulator can take minutes, so the player may leave before it is
 * installed.
 */
export function ImportWait({ onLeave }: { onLeave: () => void }) {
  const job = useJobRunning()
  const [isLong, setIsLong] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])
  return (
    <>
      {job && (
        <ProgressBar
          value={job.percent}
          size="sm"
          labelRow={{ left: job.text, right: `${Math.round(job.percent)}%` }}
        />
      )}
      {isLong && (
        <AlertBox type="info" title="You can leave this screen safely while the import continues.">
          <TextButton className="mt-1.5" onClick={onLeave}>
            Continue to dashboard
          </TextButton>
        </AlertBox>
      )}
    </>
  )
}
