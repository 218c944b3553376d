/*
 * Shows the state of the local server with a form for its port, and the switch and connection
 * state of web play sharing. The page reads the server status once and hands the same object to
 * both boxes. Saving a port stores the setting, restarts the server and then refreshes that shared
 * status.
 */
import { type ReactNode, useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { APP_SETTINGS_DEFAULTS } from '../../../common/records/appSettings'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { isServerPort } from '../../../common/serverPort'
import { AlertBox } from '../../kit/AlertBox'
import { toastError } from '../../kit/AppToasts'
import { Button, Checkbox, FormTextInput, PlainButton } from '../../kit/ComponentKit'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { Spinner } from '../../kit/Spinner'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { SettingsBox } from '../SettingsBox'
import { useServerStatus } from './useServerStatus'
import { useWebShare } from './useWebShare'

/** The local server, and sharing of games with the player's browsers elsewhere. */
export function ServerSettingsPage() {
  // Called here and not in each box, so both show the same status, and a refresh after saving
  // reaches the two of them.
  const status = useServerStatus()
  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader
        variant="accent"
        title="Server"
        subTitle="Local port, web play sharing, and remote browser connection status"
      />
      <div className="flex max-w-4xl flex-col gap-5">
        <LocalServerBox status={status} />
        <WebShareBox status={status} />
      </div>
    </PageCanvas>
  )
}

interface BoxProps {
  status: ReturnType<typeof useServerStatus>
}

/**
 * Class names are written out whole, because Tailwind finds them by scanning the source and would
 * miss names put together at run time.
 */
const TONES = { green: 'bg-emerald-400', red: 'bg-red-400', amber: 'bg-amber-400' }

const StatusLine = ({ tone, children }: { tone: keyof typeof TONES; children: ReactNode }) => (
  <p role="status" className="flex items-center gap-2 text-bright text-sm">
    <i aria-hidden className={`size-2.5 shrink-0 rounded-full ${TONES[tone]}`} />
    {children}
  </p>
)

/**
 * 'running' becomes 'Running'. An empty text stays empty, which lets the status line fall back to
 * 'Unknown'.
 */
const capitalise = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

function LocalServerBox({ status: { server, refresh } }: BoxProps) {
  const { appSettings, appSettingsUpdate } = useAppSettings()
  const [isSaving, setIsSaving] = useState(false)
  // The field holds text, while the setting is a number, so the port is converted when saved.
  const form = useForm<{ port: string }>()
  const isRunning = server.status === 'running'

  // handleSubmit calls this only when the rules of the field are met, so the conversion to a
  // number needs no check of its own.
  const save = form.handleSubmit(async ({ port }) => {
    setIsSaving(true)
    try {
      // The setting is stored before the restart and awaited, so the server does not restart while
      // the old port is still stored. If storing fails, the restart is left out. If only the
      // restart fails, the new port stays stored.
      await appSettingsUpdate({ ...appSettings, serverPort: Number(port) })
      await ipc.apiExpressServer.restart()
    } catch (error) {
      toastError(`The port could not be changed: ${ipcErrorMessage(error)}`)
    }
    // Reached after a failure too, because the error is caught above. The button is free again
    // before the refresh, which then shows whether the server is running.
    setIsSaving(false)
    await refresh()
  })

  return (
    <SettingsBox
      title="Local Server"
      text="Controls the desktop app local API used by emulators and local browser features."
    >
      <div className="mt-4 flex flex-col gap-5">
        <StatusLine tone={isRunning ? 'green' : 'red'}>
          {capitalise(server.status) || 'Unknown'}
          {server.message && `: ${server.message}`}
        </StatusLine>
        {!isRunning && (
          <AlertBox
            type="warning"
            title="Server not running"
            message="Web emulators need this server. Check the port below and save to restart."
          />
        )}
        <FormProvider {...form}>
          <form className="flex flex-col items-start gap-4" onSubmit={save} noValidate>
            <FormTextInput
              name="port"
              label="Port"
              required
              defaultValue={appSettings.serverPort || APP_SETTINGS_DEFAULTS.serverPort}
              rules={{
                required: 'Required',
                // The form takes true as valid and a text as the error to show, so || passes on
                // the message only for a port that is refused.
                validate: (port) => isServerPort(port) || 'A number from 1 to 65535 that browsers do not block',
              }}
              wrapperClassName="w-80"
            />
            <Button type="submit" loading={isSaving} className="w-auto px-6">
              Save & restart
            </Button>
          </form>
        </FormProvider>
      </div>
    </SettingsBox>
  )
}

/**
 * Reads the service's time as UTC and shows it in the user's locale and time zone.
 */
const timeText = (time: string) => utcTimeRead(time).toLocaleString()

/**
 * The switch and the connection are separate things: sharing can be on while the connection is
 * down. The line is amber when sharing is off, whatever the connection, and otherwise green or
 * red. Retrying is offered only when sharing is on, not connected and not busy.
 */
function WebShareBox({ status }: BoxProps) {
  const { isOn, isBusy, toggle, retry } = useWebShare(status)
  const { signaling, turnProblem } = status
  // Comparing with true also makes a missing signaling state count as not connected.
  const isConnected = signaling?.connected === true
  // An entry whose condition fails ends up as false, null, undefined or an empty text, and the
  // list below leaves it out. API and heartbeat need sharing to be on. The next retry and the two
  // problems appear whenever there is one, so they can still be read when it is off. The text is
  // also the key of its line, and the fixed beginnings keep the keys apart.
  const details: { text: string | false | null | undefined; isProblem?: boolean }[] = [
    { text: isOn && `API: ${signaling?.apiBaseUrl ?? 'Unknown'}` },
    { text: isOn && signaling?.lastHeartbeatAt && `Last heartbeat: ${timeText(signaling.lastHeartbeatAt)}` },
    { text: signaling?.nextReconnectAt && `Retrying at: ${timeText(signaling.nextReconnectAt)}` },
    { text: signaling?.lastError && `Last error: ${signaling.lastError}`, isProblem: true },
    { text: turnProblem && `TURN: ${turnProblem}`, isProblem: true },
  ]
  return (
    <SettingsBox
      title="Web Play Sharing"
      text="Allow browsers signed in to your account to stream local game files from this desktop app."
      status={
        isBusy ? (
          <Spinner />
        ) : (
          <Checkbox ariaLabel="Web Play Sharing" variant="accent" checked={isOn} onChange={toggle} />
        )
      }
    >
      <div className="mt-4 flex flex-col gap-2 border-line border-t pt-4">
        <StatusLine tone={!isOn ? 'amber' : isConnected ? 'green' : 'red'}>
          {!isOn ? 'Web play sharing is off' : isConnected ? 'Connected to Vantor API' : 'Not connected to Vantor API'}
        </StatusLine>
        {details.map(
          ({ text, isProblem }) =>
            text && (
              <p key={text} className={`break-all text-compact ${isProblem ? 'text-amber-400' : 'text-steel'}`}>
                {text}
              </p>
            ),
        )}
        {isOn && !isConnected && !isBusy && (
          <PlainButton className="mt-2 self-start" onClick={retry}>
            Retry connection
          </PlainButton>
        )}
      </div>
    </SettingsBox>
  )
}
