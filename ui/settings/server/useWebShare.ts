/*
 * Keeps one choice, sharing on or off, in step across the app settings, the service and the
 * signaling connection. A toggle stores the choice with a mark that it is unsent, and the mark is
 * cleared once the service has taken it. When the page opens, an unsent choice is sent again;
 * otherwise the value of the service is adopted where it differs. A counter raised by each toggle
 * lets answers to an older choice be dropped.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { AppSettings } from '../../../common/records/appSettings'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { toastError } from '../../kit/AppToasts'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { type useServerStatus, webShareLog } from './useServerStatus'

const connectionText = (
  { connected, lastError }: { connected: boolean; lastError: string | null },
  otherwise: string,
) => (connected ? 'connected' : `${otherwise}: ${lastError ?? 'unknown error'}`)

/** Whether browsers elsewhere may fetch games from this computer: here, at the service, and in the connection to it. */
export function useWebShare(status: ReturnType<typeof useServerStatus>) {
  const { appSettings, appSettingsUpdate } = useAppSettings()
  const [isBusy, setIsBusy] = useState(false)
  // The async functions below outlive the render that made them. Through this ref they reach the
  // settings of the latest render.
  const settings = useRef(appSettings)
  // Layout effects run before ordinary effects, so the ref is already current when the opening
  // effect reads it.
  useLayoutEffect(() => {
    settings.current = appSettings
  })
  // A late answer must not undo what the player has chosen since.
  const choices = useRef(0)
  // The whole record is handed over, so the changes are merged over the latest settings; an older
  // copy would bring back old values of other fields.
  const change = (changes: Partial<AppSettings>) => appSettingsUpdate({ ...settings.current, ...changes })

  /** A choice that the service has not taken is sent again the next time this page is opened. */
  const choiceSend = async (webShareEnabled: boolean) => {
    const choice = choices.current
    const reachable = status.server.status === 'running'
    const answer = await answerWithin(ipc.apiApp.appUpsert({ webShareEnabled, reachable })).catch(() => undefined)
    // The mark stays after a failure, and also when a toggle came in between, because the answer
    // then belongs to a choice that no longer holds.
    if (isServiceFailure(answer) || choice !== choices.current) return
    await change({ webShareUnsent: false })
  }

  const toggle = async (isOn: boolean) => {
    // Raised before the first await, so that an answer still under way is stale from this moment.
    choices.current++
    setIsBusy(true)
    try {
      // Off stops the connection before anything is stored, while on restarts it only after the
      // store, so a failed write opens no connection.
      if (!isOn) await ipc.apiSignalingClient.stop()
      // Marked before the sending, so that a program closed in between still finds the unsent
      // choice next time.
      await change({ webShareEnabled: isOn, webShareUnsent: true })
      void webShareLog(`Web play sharing ${isOn ? 'enabled' : 'disabled'}`)
      await choiceSend(isOn)
      if (isOn) {
        await ipc.apiSignalingClient.restart()
        const signaling = await status.connectWait()
        void webShareLog(`Signaling ${connectionText(signaling, 'not connected')}`, signaling.connected)
      } else {
        status.setTurnProblem(null)
        await status.refresh()
      }
    } catch (error) {
      toastError(`The setting could not be saved: ${ipcErrorMessage(error)}`)
    } finally {
      setIsBusy(false)
    }
  }

  const retry = async () => {
    void webShareLog('Manual signaling retry requested')
    await ipc.apiSignalingClient.restart()
    const signaling = await status.connectWait()
    void webShareLog(`Manual retry ${connectionText(signaling, 'failed')}`, signaling.connected)
  }

  const open = useEffectEvent(async () => {
    await status.refresh({ checkTurn: true })
    const { webShareEnabled, webShareUnsent } = settings.current
    if (webShareUnsent) return choiceSend(webShareEnabled)
    const choice = choices.current
    const atService = (await ipc.apiApp.appGet().catch(() => undefined))?.webShareEnabled
    // No value from the service, an equal one, or a toggle made during the call all leave the
    // local choice alone.
    if (atService == null || atService === settings.current.webShareEnabled || choice !== choices.current) return
    // The value came from the service, so it is not marked as unsent.
    await change({ webShareEnabled: atService })
    await (atService ? ipc.apiSignalingClient.restart() : ipc.apiSignalingClient.stop())
    await status.refresh()
  })
  useEffect(() => {
    open().catch((error) => console.error('[ServerSettings] The state of sharing is not known:', error))
  }, [])

  return { isOn: appSettings.webShareEnabled, isBusy, toggle, retry }
}
