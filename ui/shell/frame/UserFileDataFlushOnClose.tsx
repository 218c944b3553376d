import { useEffect } from 'react'
import { closeFlushesRun } from './closeFlushes'

/** The UI's half of closing the window: first what is not stored yet, then the leave to close. */
export function UserFileDataFlushOnClose() {
  useEffect(
    () =>
      ipc.userFileAuxData.onFlushRequest(async () => {
        await closeFlushesRun()
        ipc.userFileAuxData.flushDone()
      }),
    [],
  )
  return null
}
