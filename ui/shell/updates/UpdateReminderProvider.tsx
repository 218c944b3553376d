/*
 * Follows the state of the app's update and shows a toast when a version is available or
 * downloaded. Events, a first read at the start and a timer all lead to `consider`, which checks
 * the stored reminder, writes a new one and then shows the toast. That reminder spaces the notices
 * out, and the toast's buttons act through `ipc` or write a longer pause.
 */
import { type ReactNode, useEffect } from 'react'
import toast from 'react-hot-toast'
import { JobType, StorageKey } from '../../../common/enumerations'
import type { AppUpdateState } from '../../../common/records'
import { toastError } from '../../kit/AppToasts'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { UpdateToast } from './UpdateToast'

/** Stored under StorageKey.APP_UPDATE_REMINDER. Times are in milliseconds since the epoch. */
interface AppUpdateReminder {
  /**
   * Version and status together identify a notice. When an available version becomes a downloaded
   * one, the old pause no longer applies.
   */
  version: string
  status: string
  remindAfter: number
  lastShownAt: number
}

/**
 * With one fixed id a later notice replaces the one on the screen instead of stacking on it.
 */
const TOAST_ID = 'app-update'
const CHECK_INTERVAL_MS = 60_000
const SHOWN_AGAIN_MS = 30 * 60_000
const REMIND_LATER_MS = 60 * 60_000

const versionOf = (state: AppUpdateState) => state.updateInfo?.version ?? ''

/** Shows a notice about a newer version, and again after a while if the player does nothing about it. */
export function UpdateReminderProvider({ children }: { children: ReactNode }) {
  useEffect(() => {
    const mountedAt = Date.now()
    let latest: AppUpdateState | null = null

    const consider = async (state: AppUpdateState | null) => {
      if (!state?.updateInfo || (state.status !== 'available' && state.status !== 'downloaded')) return
      if (await isHeldBack(state, mountedAt)) return
      // Written before the toast appears. Should the write fail, no notice is shown this time and
      // the timer tries again.
      await reminderWrite(state, SHOWN_AGAIN_MS)
      toastShow(state)
    }
    const considerLogged = (state: AppUpdateState | null) =>
      consider(state).catch((error) => console.error('[UpdateReminder] The notice could not be shown:', error))

    // Subscribed before the state is asked for, so that no change is lost in between.
    const unsubscribe = ipc.appUpdater.onState((state) => {
      latest = state
      return considerLogged(state)
    })
    ipc.appUpdater.stateGet().then(
      (state) => {
        // An `onState` event that came before this answer is newer.
        latest ??= state
        return considerLogged(latest)
      },
      (error) => console.error('[UpdateReminder] The update state could not be read:', error),
    )
    // Reads `latest` anew at each tick. A notice whose pause has run out can thus come up to a
    // minute late.
    const timer = setInterval(() => considerLogged(latest), CHECK_INTERVAL_MS)
    return () => {
      unsubscribe()
      clearInterval(timer)
    }
  }, [])

  return children
}

/**
 * Whether the notice has to wait. Only a notice shown since `mountedAt` counts, so after a restart it comes at once.
 */
async function isHeldBack(state: AppUpdateState, mountedAt: number): Promise<boolean> {
  const stored = await ipc.apiLocalStorage.get(StorageKey.APP_UPDATE_REMINDER)
  if (typeof stored !== 'object' || stored === null) return false
  const { version, status, lastShownAt = 0, remindAfter = 0 } = stored as Partial<AppUpdateReminder>
  // After a notice at 12:00 with a pause of 30 minutes, a check at 12:29 is held back and one at
  // 12:30 is not. A record without times counts as 0 and holds nothing back.
  return version === versionOf(state) && status === state.status && lastShownAt >= mountedAt && remindAfter > Date.now()
}

function reminderWrite(state: AppUpdateState, pauseMs: number): Promise<void> {
  // Read once, so that the two times differ by exactly the pause.
  const now = Date.now()
  const reminder: AppUpdateReminder = {
    version: versionOf(state),
    status: state.status,
    remindAfter: now + pauseMs,
    lastShownAt: now,
  }
  return ipc.apiLocalStorage.set(StorageKey.APP_UPDATE_REMINDER, reminder)
}

function toastShow(state: AppUpdateState): void {
  const failureShow = (text: string) => (error: unknown) => void toastError(`${text}: ${ipcErrorMessage(error)}`)
  // Closes the toast at once and only then starts the action; a failure comes back as a toast of
  // its own.
  const dismissed = (action: () => Promise<unknown>, failureText: string) => () => {
    toast.dismiss(TOAST_ID)
    action().catch(failureShow(failureText))
  }
  // Stays until it is dismissed or replaced. "Remind me later" overwrites the half hour already
  // stored with a full hour.
  toast.custom(
    (handle) => (
      <UpdateToast
        toast={handle}
        state={state}
        onRemindLater={dismissed(() => reminderWrite(state, REMIND_LATER_MS), 'The reminder could not be stored')}
        onDownload={dismissed(
          () =>
            ipc.apiJobQueue.jobAdd({
              id: `${JobType.APP_UPDATE_DOWNLOAD}_${versionOf(state) || 'latest'}`,
              type: JobType.APP_UPDATE_DOWNLOAD,
              toast: { success: false, failed: true },
            }),
          'Failed to download app update',
        )}
        onRestart={dismissed(() => ipc.appUpdater.restartAndInstall(), 'The update could not be installed')}
      />
    ),
    { id: TOAST_ID, duration: Number.POSITIVE_INFINITY },
  )
}
