/*
 * Draws the app's behaviour switches from a table of sections, and below them a startup section
 * that depends on the platform. The values have two homes. The table's flags live in the shared
 * app settings, so each switch reads from there and writes back through the provider. The login
 * item belongs to the operating system, so its two rows read it over IPC and hold it in local
 * state. In both cases a save that fails ends in a toast. Tray support is followed separately,
 * because it can change while the page is open and decides whether one of the switches can be
 * used.
 */
import { type ReactNode, useEffect, useState } from 'react'
import type { LoginItem } from '../../../common/channel/app'
import type { AppSettings } from '../../../common/records/appSettings'
import { toastError } from '../../kit/AppToasts'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { canAuthorChallenges } from '../../state/account/permissions'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { SettingRow } from '../SettingRow'

/**
 * The field names are a closed list because the page reads `appSettings[field]` straight into a
 * checkbox. A new switch needs its key here and a row in `SECTIONS`, and no further code if it has
 * no special condition.
 */
interface FlagRow {
  field: 'closeToTray' | 'retroAchieveMode' | 'challengeAuthorMode' | 'relatedGamesLegacy' | 'startInBigPicture'
  title: string
  text: string
}

/**
 * Takes the place of the normal row text while there is no tray to close to.
 */
const TRAY_MISSING =
  'Tray is unavailable in this environment (e.g. Steam Deck Game Mode). Closing the window will quit the app.'

/**
 * Sections and rows appear in this order. Section titles and field names also serve as React keys,
 * so a title must not occur twice here, nor a field twice within one section.
 */
const SECTIONS: { title: string; rows: FlagRow[] }[] = [
  {
    title: 'Window',
    rows: [
      {
        field: 'closeToTray',
        title: 'Close to system tray',
        text: 'When enabled, the close button minimizes to the tray and the app keeps running so other devices can reach your library. Right-click the tray icon to fully quit.',
      },
      {
        field: 'retroAchieveMode',
        title: 'RetroAchievements mode',
        text: 'Prioritize RetroAchievements in game layouts. When enabled, the game page replaces the description/details card with an achievements card.',
      },
      {
        field: 'challengeAuthorMode',
        title: 'Challenge Author mode',
        text: 'Open web games with the Challenge Author sidebar selected. While that sidebar is open, L2 captures the current starting point.',
      },
      {
        field: 'relatedGamesLegacy',
        title: 'Legacy related games',
        text: 'Use the original related-games carousel on the game page. When disabled, the newer portrait-cover layout with hover previews is shown.',
      },
    ],
  },
  {
    title: 'Display',
    rows: [
      {
        field: 'startInBigPicture',
        title: 'Start in Big Picture mode',
        text: 'When the app launches, jump straight into Big Picture mode (controller-friendly UI, fullscreen). You can exit at any time from the display menu.',
      },
    ],
  },
]

/** How the program starts, closes and lays out its pages. Every switch takes effect at once. */
export function BehaviorSettingsPage() {
  const { appSettings, appSettingsUpdate } = useAppSettings()
  const isTraySupported = useIsTraySupported()
  const { betaFeatures, userType } = useAuth()
  const canAuthor = canAuthorChallenges(betaFeatures, userType)

  // Sends the whole settings object with one field replaced, not just the change. The rejection is
  // handled here, so the rows can call this without waiting for it.
  const flagSet = (field: keyof AppSettings, isOn: boolean) =>
    appSettingsUpdate({ ...appSettings, [field]: isOn }).catch((error) =>
      toastError(`The setting could not be saved: ${ipcErrorMessage(error)}`),
    )

  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader variant="accent" title="Behavior" subTitle="Startup, window, and general preferences" />
      <div className="flex max-w-4xl flex-col gap-8">
        {SECTIONS.map(({ title, rows }) => (
          <Section key={title} title={title}>
            {rows.map(({ field, ...row }) => {
              // The row is left out, not switched off: a stored value for this field stays as it
              // is.
              if (field === 'challengeAuthorMode' && !canAuthor) return null
              // Without a tray the switch shows as off and cannot be changed, whatever is stored.
              // The stored choice is not touched, so it shows again as soon as a tray turns up.
              const isMissing = field === 'closeToTray' && !isTraySupported
              // `text` has to come after the spread of `row`, which carries a `text` of its own
              // and would otherwise win.
              return (
                <SettingRow
                  key={field}
                  {...row}
                  text={isMissing ? TRAY_MISSING : row.text}
                  isChecked={!isMissing && appSettings[field]}
                  isDisabled={isMissing}
                  onChange={(isOn) => flagSet(field, isOn)}
                />
              )
            })}
          </Section>
        ))}
        <Section title="Startup">
          {ipc.platform === 'linux' ? (
            <p className="text-compact text-steel">
              Launch-at-login is only configurable from the app on Windows and macOS. On Linux, use your desktop
              environment's autostart settings.
            </p>
          ) : (
            <LoginItemRows />
          )}
        </Section>
      </div>
    </PageCanvas>
  )
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-3">
      <h2 className="font-bold text-hint text-micro uppercase tracking-[0.14em]">{title}</h2>
      {children}
    </section>
  )
}

/** Taken for granted until the core has answered. The desktop's panel may come later than the program, or end. */
function useIsTraySupported(): boolean {
  // Starting with true keeps the tray row from showing its warning for a moment on every opening.
  // If the question fails, it stays true until a change is reported.
  const [isSupported, setIsSupported] = useState(true)
  useEffect(() => {
    // Subscribed before the question is asked, so that a change which comes while the answer is
    // under way is heard.
    const unsubscribe = ipc.apiApp.onTrayChange(setIsSupported)
    ipc.apiApp
      .trayIsSupported()
      .then(setIsSupported)
      .catch((error) => console.error('[BehaviorSettings] The tray is not known:', error))
    return unsubscribe
  }, [])
  return isSupported
}

/**
 * Also what the rows go on showing if the login item cannot be read.
 */
const LOGIN_ITEM_OFF: LoginItem = { openAtLogin: false, openAsHidden: false }

function LoginItemRows() {
  const [item, setItem] = useState(LOGIN_ITEM_OFF)
  useEffect(() => {
    ipc.apiApp
      .loginItemGet()
      .then(setItem)
      .catch((error) => console.error('[BehaviorSettings] The login item could not be read:', error))
  }, [])

  /** Shows the choice at once, and then what the system has made of it. */
  const change = async (changes: Partial<LoginItem>) => {
    // Both fields are sent each time. With `{ openAtLogin: true, openAsHidden: false }` on the
    // page, `change({ openAsHidden: true })` sends true for both.
    const wanted = { ...item, ...changes }
    setItem(wanted)
    try {
      // The answer replaces the wish, so a system that settles on something else is shown as it
      // is.
      setItem(await ipc.apiApp.loginItemSet(wanted))
    } catch (error) {
      // `item` is still the value from the render in which the player clicked, so this puts back
      // what was shown before.
      setItem(item)
      toastError(`The setting could not be saved: ${ipcErrorMessage(error)}`)
    }
  }

  // "Start minimized" has no effect without launch at login, so it is locked then. Its value is
  // kept, and is sent along when launch at login changes.
  return (
    <>
      <SettingRow
        title="Launch at login"
        text="Start Vantor automatically when you sign in to your computer. Useful so the library stays reachable from other devices."
        isChecked={item.openAtLogin}
        onChange={(openAtLogin) => change({ openAtLogin })}
      />
      <SettingRow
        title="Start minimized"
        text="When launching at login, start hidden in the tray instead of opening the window."
        isChecked={item.openAsHidden}
        isDisabled={!item.openAtLogin}
        isDimmed={!item.openAtLogin}
        onChange={(openAsHidden) => change({ openAsHidden })}
      />
    </>
  )
}
