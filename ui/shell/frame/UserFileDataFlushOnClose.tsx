import { useEffect } from 'react'
import { closeFlushesRun } from '../../state/files/closeFlushes'

/** Before the core closes the window, it asks the UI to store unsaved data and waits for `flushDone`. */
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
