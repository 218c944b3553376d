// Keeps the program up to date. A version that the service no longer accepts is replaced before anything opens; every
// other update waits for the player, or for the next start of the program.
import type { ChannelEvents } from '../../common/channel/events'
import type { AppUpdateInfo, AppUpdateState } from '../../common/records'
import type { Desktop } from '../../desktop/Desktop'
import type { BaseApi } from '../api/BaseApi'
import { diskErrorMessage } from '../files/diskErrorMessage'
import type { ProgramState } from '../start/ProgramState'
import type { BuildSettings } from '../system/buildSettings'
import type { LoggerApi } from '../system/LoggerApi'
import { ForcedUpdateWindow } from './ForcedUpdateWindow'
import type { ProgramInstall } from './ProgramInstall'
import { releaseChannelOf, releasePlatformGet } from './releaseFeed'
import type { Updater } from './Updater'

/**
 * `Pick` cuts each service down to the members used here, so small objects can stand in for them.
 * `state.isQuitting` is written as well, so `state` must be the object that the rest of the
 * program reads, not a copy.
 */
interface UpdateParts {
  desktop: Desktop
  settings: Pick<BuildSettings, 'kind' | 'version'>
  state: Pick<ProgramState, 'isQuitting'>
  logger: Pick<LoggerApi, 'info' | 'warn' | 'error'>
  updater: Updater
  install: Pick<ProgramInstall, 'installAndRestartAtExit' | 'startConfirm'>
}

/**
 * The service's answer is cast to this type without a check. Each field is therefore optional, and
 * each use has to cope with its absence.
 */
interface UpdatePolicy {
  forceUpdate?: boolean
  updateMessage?: string
  currentVersion?: string
  requiredVersion?: string
}

// A service that does not answer must not keep the player from his games. A start waits 15 s for it in all: here, and
// then in the UI (`serviceWait`).
const POLICY_LIMIT_MS = 5000
// Longer than `closeHandler` waits for the page to store its data.
const TEARDOWN_LIMIT_MS = 5000

/**
 * Results of the updater's work arrive through the events bound in the constructor; `isForced` and
 * `jobId` decide what an event leads to. In a forced update the events drive one another:
 * `available` starts the download, `progress` fills the notice window and `downloaded` leads to
 * the restart. Otherwise they only change the state sent to the windows, and the download waits
 * for `appUpdateDownload`.
 */
export class AppUpdates {
  appUpdateState: AppUpdateState
  /**
   * Set before the forced check starts, because `updateAvailable` reads it to decide whether to
   * download by itself. While it is true, a failure ends the program instead of being stored in
   * the state.
   */
  private isForced = false
  /**
   * The job whose download is running, or null. It keeps the status at "downloading" during the
   * checks of that job and addresses its progress events.
   */
  private jobId: string | null = null
  /**
   * True only during the first download attempt of a job. In that time `updateFailed` keeps a
   * checksum mismatch from the windows, since `appUpdateDownload` is about to try again.
   */
  private isRetryArmed = false
  private readonly forcedWindow: ForcedUpdateWindow

  constructor(private readonly parts: UpdateParts) {
    const { desktop, settings, updater } = parts
    this.appUpdateState = { status: 'idle', currentVersion: settings.version, updateInfo: null, errorMessage: null }
    this.forcedWindow = new ForcedUpdateWindow(desktop)
    updater.on('available', (info) => this.updateAvailable(info))
    updater.on('missing', () => this.updateMissing())
    updater.on('progress', (percent) => this.progressShow(percent))
    updater.on('downloaded', (info) => this.updateDownloaded(info))
    updater.on('failed', (error) => this.updateFailed(error))
  }

  /** False when start-up must not go on: the program then ends or restarts by itself. */
  async appUpdatePolicyCheck(base: Pick<BaseApi, '_apiGet'>): Promise<boolean> {
    const { desktop, logger, settings, updater } = this.parts
    try {
      const policy = await this.policyGet(base)
      // Only a literal `true` forces an update. Null after the time limit, a missing field or the
      // text "true" all let the start go on, with an ordinary check in the background.
      if (policy?.forceUpdate !== true) {
        this.isForced = false
        runInBackground(updater.check())
        return true
      }
      this.isForced = true
      // The dialogs below are the only windows: closing one must not end the program.
      desktop.removeAllListeners('windowsAllClosed')
      logger.warn(`Auto-updater: Force update required for app version ${settings.version}`)
      if (!(await this.requiredUpdateAsk(policy))) {
        logger.warn('Auto-updater: User declined required update and app will quit')
        desktop.quit()
        return false
      }
      logger.info('Auto-updater: User accepted required update')
      // The window must be open before the check starts, because the events that follow report
      // their progress to it. From here on the update runs through these events alone, while the
      // caller gets false and stops the start-up.
      await this.forcedWindow.open()
      await this.forcedWindow.progressSet(0)
      runInBackground(updater.check())
    } catch (error) {
      const { message } = error as Error
      logger.error(`Auto-updater: Failed to evaluate update policy. Blocking app startup. Error: ${message}`)
      // A request that is rejected ends up here and blocks the start, unlike one that is merely
      // too slow. With the flag cleared, a late `failed` event changes the state and does not open
      // a second error dialog.
      this.isForced = false
      await this.endWith(
        'Unable to Verify App Version',
        'Could not verify required app version from the update policy service.',
        'Please check your internet connection and try again.',
      )
    }
    return false
  }

  /** Run by the job `APP_UPDATE_DOWNLOAD`, which fails when this rejects. */
  async appUpdateDownload(jobId: string): Promise<void> {
    const { logger, updater } = this.parts
    this.jobId = jobId
    this.appUpdateStateSet({ status: 'downloading', errorMessage: null })
    try {
      // The check makes the updater report the version again; as `jobId` is already set,
      // `updateAvailable` leaves the status at "downloading". The retry is not armed yet, so a
      // failure of this check is reported at once.
      await updater.check()
      this.isRetryArmed = true
      try {
        await updater.download()
      } catch (error) {
        // Other errors go straight to the job. A mismatch gets one more attempt after a fresh
        // check, in case the feed has changed in the meantime.
        if (!isChecksumMismatch(error)) throw error
        logger.warn('Auto-updater: checksum mismatch during download, rechecking updates and retrying once')
        this.appUpdateStateSet({ status: 'idle', errorMessage: null })
        // Disarmed before the second attempt, so that a second mismatch reaches the windows as an
        // error and rejects the job.
        this.isRetryArmed = false
        await updater.check()
        await updater.download()
      }
    } finally {
      this.isRetryArmed = false
      this.jobId = null
    }
  }

  /** Closes all windows, so that their pages can store their data, and quits. The update is installed after that. */
  appUpdateRestartAndInstall() {
    const { desktop, install, logger, state } = this.parts
    // Comes first because it throws when nothing is prepared or the program cannot be replaced. No
    // window has been closed by then, and `isQuitting` is still unchanged.
    install.installAndRestartAtExit()
    this.forcedWindow.close()
    desktop.removeAllListeners('windowsAllClosed')
    // Set before the windows are asked to close, so that code run by their closing can already see
    // that the program is quitting.
    state.isQuitting = true
    const windows = desktop.windowsGet()
    if (!windows.length) {
      desktop.quit()
      return
    }
    // A page that never finishes closing would hold up the install for ever. After 5 s `quit` is
    // tried, and `exit` follows at once in case the open windows hold that up too.
    const timer = setTimeout(() => {
      logger.warn(`Auto-updater: Window teardown timed out after ${TEARDOWN_LIMIT_MS}ms, forcing install handoff`)
      desktop.quit()
      desktop.exit()
    }, TEARDOWN_LIMIT_MS)
    // Counts down to the last window: with three windows it goes 2, 1, 0, and only 0 quits. It
    // holds the full number before the first `close`, so a window that closes immediately cannot
    // end the count early.
    let openCount = windows.length
    for (const window of windows) {
      window.once('closed', () => {
        if (--openCount) return
        clearTimeout(timer)
        desktop.quit()
      })
      window.close()
    }
  }

  /** Run every hour. */
  async appUpdateCheck(): Promise<void> {
    const { status } = this.appUpdateState
    // A check that finds a version sets the status to "available" when no job runs, which would
    // hide a finished download. After an error the hourly check goes on, and can replace the error
    // by a new offer.
    if (this.isForced || status === 'downloading' || status === 'downloaded') return
    try {
      await this.parts.updater.check()
    } catch (error) {
      this.parts.logger.warn(`Auto-updater: Background update check failed: ${(error as Error).message}`)
    }
  }

  /** Called once the program has started: the version before it is no longer needed. */
  async startConfirm(): Promise<void> {
    try {
      await this.parts.install.startConfirm()
    } catch (error) {
      this.parts.logger.warn(`Auto-updater: The last install could not be cleaned up: ${(error as Error).message}`)
    }
  }

  appUpdateStateSet(changes: Partial<AppUpdateState>) {
    // A new object is made for each change, so an earlier state that someone still holds is not
    // altered. `currentVersion` comes last and therefore wins over a value in `changes`.
    this.appUpdateState = { ...this.appUpdateState, ...changes, currentVersion: this.parts.settings.version }
    this.eventSend('app-update-state', this.appUpdateState)
  }

  private async policyGet(base: Pick<BaseApi, '_apiGet'>): Promise<UpdatePolicy | null> {
    const { logger, settings } = this.parts
    const request = base._apiGet('/account/app-update-policy', {
      appCode: 'VANTOR_DESKTOP',
      currentVersion: settings.version,
      platform: releasePlatformGet(),
      channel: releaseChannelOf(settings),
    })
    let timer: NodeJS.Timeout | undefined
    const limit = new Promise<null>((resolve) => {
      timer = setTimeout(() => {
        logger.warn(`Auto-updater: The update policy did not arrive within ${POLICY_LIMIT_MS}ms; starting without it`)
        resolve(null)
      }, POLICY_LIMIT_MS)
    })
    try {
      // The loser of the race is not cancelled. If the request fails after the limit,
      // `Promise.race` has already attached a handler to it, so the late rejection does no harm.
      return (await Promise.race([request, limit])) as UpdatePolicy | null
    } finally {
      // Also runs when the request fails. Otherwise the timer would later log that the policy did
      // not arrive, although an answer had come.
      clearTimeout(timer)
    }
  }

  private async requiredUpdateAsk({ updateMessage, currentVersion, requiredVersion }: UpdatePolicy): Promise<boolean> {
    const answer = await this.parts.desktop.messageBoxShow({
      kind: 'warning',
      title: 'Update Required',
      message: updateMessage || 'A required update is available and must be installed before continuing.',
      detail: `Current version: ${currentVersion || this.parts.settings.version}\nRequired version: ${requiredVersion || 'n/a'}`,
      buttons: ['Update Now', 'Quit'],
    })
    // The answer is the index in `buttons`: 0 is "Update Now", 1 is "Quit". Any value but 0 counts
    // as a refusal.
    return answer === 0
  }

  private updateAvailable(info: AppUpdateInfo) {
    const { logger, settings, updater } = this.parts
    logger.info(`Auto-updater: Update available - Version ${info.version}`)
    logger.info(`Auto-updater: Current version: ${settings.version}`)
    // A download checks the feed first, and must not set the status back to "available".
    const status = this.jobId === null ? 'available' : 'downloading'
    this.appUpdateStateSet({ status, updateInfo: info, errorMessage: null })
    if (!this.isForced) return
    logger.info('Auto-updater: Force update mode active, downloading update automatically')
    runInBackground(updater.download())
  }

  private updateMissing() {
    // Without force, having no newer version is the normal case and changes nothing. With force it
    // is a dead end: the installed version is refused and nothing can replace it, so it is treated
    // as a failure.
    if (this.isForced) this.updateFailed(new Error('There is no newer version that starts on this computer'))
  }

  private updateFailed(error: Error) {
    const { logger } = this.parts
    if (this.isRetryArmed && isChecksumMismatch(error)) {
      logger.warn('Auto-updater: transient checksum mismatch detected, attempting one automatic recovery retry')
      return
    }
    logger.error(`Auto-updater: Error occurred: ${error}`)
    // `message` and `stack` of an error are not enumerable, and plain `JSON.stringify` would print
    // `{}`. Listing the own property names makes it include them.
    logger.error(`Auto-updater: Error details: ${JSON.stringify(error, Object.getOwnPropertyNames(error), 2)}`)
    if (!this.isForced) {
      this.appUpdateStateSet({ status: 'error', errorMessage: error.message || String(error) })
      return
    }
    this.endWith(
      'Update Download Failed',
      'Unable to download required update. Please check your connection and try again.',
      diskErrorMessage(error),
    )
  }

  private async updateDownloaded(info: AppUpdateInfo) {
    const { desktop, logger } = this.parts
    logger.info(`Auto-updater: Update downloaded - Version ${info.version}`)
    this.appUpdateStateSet({ status: 'downloaded', updateInfo: info, errorMessage: null })
    if (!this.isForced) return
    // Closed before the dialog opens, so that a finished progress bar does not stay beside it. The
    // dialog has a single button, so its answer is not read.
    await this.forcedWindow.close()
    await desktop.messageBoxShow({
      kind: 'info',
      title: 'Update Ready',
      message: `Version ${info.version} has been downloaded and is required. Restart to install now.`,
      buttons: ['Restart'],
    })
    logger.info('Auto-updater: User chose to restart and install')
    // `installAndRestartAtExit` can throw here. As the update is forced, `updateFailed` then shows
    // the error and quits; without this the start would hang with no window open.
    try {
      this.appUpdateRestartAndInstall()
    } catch (error) {
      this.updateFailed(error as Error)
    }
  }

  private progressShow(percent: number) {
    // Above 100 when the package is larger than the feed said.
    const shownPercent = Math.min(100, percent)
    // The two targets are independent: a job reports to the windows under its id, a forced update
    // to its own notice window.
    if (this.jobId !== null) this.eventSend('workerProgress', this.jobId, 'Downloading update', shownPercent)
    if (this.isForced) this.forcedWindow.progressSet(shownPercent)
  }

  private async endWith(title: string, message: string, detail: string) {
    const { desktop } = this.parts
    // Needed here too, because a failed policy request arrives before `appUpdatePolicyCheck` has
    // removed the listeners. Closing the notice window could otherwise end the program before the
    // message is read.
    desktop.removeAllListeners('windowsAllClosed')
    await this.forcedWindow.close()
    await desktop.messageBoxShow({ kind: 'error', title, message, detail, buttons: ['Quit'] })
    desktop.quit()
  }

  private eventSend<Event extends keyof ChannelEvents>(event: Event, ...values: ChannelEvents[Event]) {
    for (const window of this.parts.desktop.windowsGet()) if (!window.isDestroyed) window.eventSend(event, ...values)
  }
}

/** The updater's `failed` event tells what went wrong. */
function runInBackground(work: Promise<void>) {
  work.catch(() => {})
}

function isChecksumMismatch(error: unknown): boolean {
  // The mismatch is known only by its text, in upper or lower case: "Error: Checksum mismatch"
  // matches. Rewording the updater's message would silently switch off the retry.
  return /checksum mismatch/i.test(String(error))
}
