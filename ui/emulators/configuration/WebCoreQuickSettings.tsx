/*
 * Shows checkboxes for an in-app core and saves each click to one JSON file in the cloud. A keyed
 * loader holds the settings per owner: the component reads them from it, and a toggle stores the
 * merged settings first and then updates the loader. Loading and saving fail separately, and a
 * failure shows as a message below the boxes.
 */
import { useState } from 'react'
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import { WEB_PREFS_FILE_NAME } from '../../../common/records/webPrefs'
import { Checkbox } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { usageEventRecord } from '../../state/achievements/usageEvents'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { useLoaded } from '../../state/loader/useLoaded'
import { type ConfigOwner, type OwnerKey, overrideGet, overrideStore } from './cloudConfig'

interface WebPrefs {
  scaleFx: boolean
  retroAchievementsHardcore: boolean
}

/**
 * The boxes appear in this order; the one for `scaleFx` is left out where `ipc.hasScaleFx` is
 * false.
 */
const BOXES: { pref: keyof WebPrefs; label: string; hint: string }[] = [
  {
    pref: 'scaleFx',
    label: 'ScaleFX',
    hint: 'GLSL sharpening/upscale. Requires a capable GPU; may reduce performance.',
  },
  {
    pref: 'retroAchievementsHardcore',
    label: 'RetroAchievements Hardcore Mode',
    hint: 'Enables hardcore achievements and disables incompatible run-ahead, frame delay, rewind, and auto state loading.',
  },
]

/**
 * Only for display while no settings are loaded, as after a failed load. `toggle` never merges
 * into it, since that could store a false "off" for the other setting.
 */
const NOTHING_SET: WebPrefs = { scaleFx: false, retroAchievementsHardcore: false }

/**
 * The most used settings of an in-app core: smooth scaling and RetroAchievements hardcore. Each change is stored at
 * once.
 */
export function WebCoreQuickSettings(owner: Required<ConfigOwner>) {
  const { value: prefs, isLoading, error: loadError } = useLoaded(prefsLoader, ownerKey(owner))
  const [, run] = useBusyAction()
  const [saveError, setSaveError] = useState('')
  // A failed save takes precedence over a failed load.
  const error = saveError || (loadError && 'Could not load display options.')

  // With `{ scaleFx: true, retroAchievementsHardcore: false }`, ticking hardcore stores both as
  // `true`. If nothing is loaded yet, the settings are loaded first.
  const toggle = (pref: keyof WebPrefs, isOn: boolean) =>
    run(async () => {
      setSaveError('')
      try {
        // Both settings share one stored file, so a change of one has to keep the other.
        const changed = { ...(prefs ?? (await prefsLoader.load(ownerKey(owner)))), [pref]: isOn }
        await overrideStore(owner, WEB_PREFS_FILE_NAME, JSON.stringify(changed))
        // Comes after the store call, so a refused save leaves the boxes at their earlier state.
        prefsLoader.valueSet(ownerKey(owner), changed)
      } catch (reason) {
        console.error('[WebCoreQuickSettings] Not saved:', reason)
        setSaveError('Could not save display options.')
      }
      if (pref === 'retroAchievementsHardcore' && isOn) hardcoreRecord()
    })

  return (
    <section className="kit-card p-5">
      <h2 className="font-semibold text-bright text-sm">Quick settings</h2>
      <p className="mt-1 text-compact text-steel">Apply common VANTOR web config presets for this core.</p>
      {!prefs && isLoading ? (
        <Spinner size={22} isLate className="py-6" />
      ) : (
        <div className="mt-4 grid gap-4 md:grid-cols-2">
          {BOXES.filter(({ pref }) => pref !== 'scaleFx' || ipc.hasScaleFx).map(({ pref, label, hint }) => (
            <div key={pref}>
              <Checkbox
                label={label}
                variant="accent"
                checked={(prefs ?? NOTHING_SET)[pref]}
                onChange={(isOn) => toggle(pref, isOn)}
              />
              <p className="mt-1.5 text-steel text-xs">{hint}</p>
            </div>
          ))}
        </div>
      )}
      {error && (
        <p role="alert" className="emulator-tone mt-3 text-compact" data-tone="err">
          {error}
        </p>
      )}
    </section>
  )
}

/**
 * Narrows the owner to the fields `overrideGet` asks with, so other changes to the emulator record
 * do not alter the key.
 */
const ownerKey = ({ userEmulator: { id, os }, userEmulatorCore }: Required<ConfigOwner>): OwnerKey => ({
  userEmulator: { id, os },
  userEmulatorCore: { id: userEmulatorCore.id },
})

const prefsLoader = keyedLoaderCreate('[WebCoreQuickSettings] Not loaded', async (owner: OwnerKey) => {
  // Outside the `try` on purpose: a failed request has to surface as a load error, not pass for
  // default settings.
  const text = (await overrideGet(owner, WEB_PREFS_FILE_NAME))?.content
  let stored: Partial<Record<keyof WebPrefs, unknown>> | null = null
  try {
    // A missing or empty copy is read as `{}`. The text `null` is valid JSON and yields `null`,
    // hence the `?.` below.
    stored = JSON.parse(text || '{}')
  } catch {
    // The stored file is no valid JSON: the default settings apply.
  }
  // Only a real `true` switches a setting on; `"true"` or `1` counts as off. Other keys in the
  // file are not carried over.
  const prefs: WebPrefs = {
    scaleFx: stored?.scaleFx === true,
    retroAchievementsHardcore: stored?.retroAchievementsHardcore === true,
  }
  return prefs
})

/**
 * Not awaited by `toggle`: a failed recording is logged and shows no message to the player.
 */
function hardcoreRecord() {
  const event = { uid: 'ra-hardcore', source: UsageEventSource.APP, event: UsageEventType.RA_HARDCORE_TOGGLED }
  usageEventRecord(event).catch((error) => console.error('[WebCoreQuickSettings] Not recorded:', error))
}
