import { useEffect, useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import { WEB_PREFS_FILE_NAME } from '../../../common/records/webPrefs'
import { FormCheckbox } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { usageEventRecord } from '../../state/achievements/usageEvents'
import { type ConfigOwner, overrideGet, overrideStore } from './cloudConfig'

interface WebPrefs {
  scaleFx: boolean
  retroAchievementsHardcore: boolean
}

const BOXES: { pref: keyof WebPrefs; name: string; label: string; hint: string }[] = [
  {
    pref: 'scaleFx',
    name: 'vantorWebScaleFx',
    label: 'ScaleFX',
    hint: 'GLSL sharpening/upscale. Requires a capable GPU; may reduce performance.',
  },
  {
    pref: 'retroAchievementsHardcore',
    name: 'vantorWebRetroAchievementsHardcore',
    label: 'RetroAchievements Hardcore Mode',
    hint: 'Enables hardcore achievements and disables incompatible run-ahead, frame delay, rewind, and auto state loading.',
  },
]

const NOTHING_SET: WebPrefs = { scaleFx: false, retroAchievementsHardcore: false }

/** What players set most often for a core of the in-app emulator. Each change is stored at once. */
export function WebCoreQuickSettings(owner: Required<ConfigOwner>) {
  const form = useForm()
  /** Missing while what is stored is not known. */
  const [prefs, setPrefs] = useState<WebPrefs>()
  const [isLoading, setIsLoading] = useState(true)
  const [isSaving, setIsSaving] = useState(false)
  const [error, setError] = useState('')
  const { userEmulator, userEmulatorCore } = owner

  // biome-ignore lint/correctness/useExhaustiveDependencies: nothing else of the records changes the answer.
  useEffect(() => {
    let isCurrent = true
    prefsGet(owner)
      .then((stored) => isCurrent && setPrefs(stored))
      .catch((reason) => {
        console.error('[WebCoreQuickSettings] Not loaded:', reason)
        if (isCurrent) setError('Could not load display options.')
      })
      .finally(() => isCurrent && setIsLoading(false))
    return () => {
      isCurrent = false
    }
  }, [userEmulator.id, userEmulatorCore.id])

  const toggle = async (pref: keyof WebPrefs, isOn: boolean) => {
    if (isSaving) return
    setIsSaving(true)
    setError('')
    try {
      // Both are stored together, and a change of one must not switch off the other.
      const changed = { ...(prefs ?? (await prefsGet(owner))), [pref]: isOn }
      await overrideStore(owner, WEB_PREFS_FILE_NAME, JSON.stringify(changed))
      setPrefs(changed)
    } catch (reason) {
      console.error('[WebCoreQuickSettings] Not saved:', reason)
      setError('Could not save display options.')
    } finally {
      setIsSaving(false)
    }
    if (pref === 'retroAchievementsHardcore' && isOn) hardcoreRecord()
  }

  return (
    <section className="kit-card p-5">
      <h2 className="font-semibold text-bright text-sm">Quick settings</h2>
      <p className="mt-1 text-compact text-steel">Apply common VANTOR web config presets for this core.</p>
      {isLoading ? (
        <Spinner size={22} isLate className="py-6" />
      ) : (
        <FormProvider {...form}>
          <div className="mt-4 grid gap-4 md:grid-cols-2">
            {BOXES.map(({ pref, name, label, hint }) => (
              <div key={pref}>
                <FormCheckbox
                  name={`${name}-${userEmulatorCore.id}`}
                  label={label}
                  variant="accent"
                  checked={(prefs ?? NOTHING_SET)[pref]}
                  onChange={(isOn) => toggle(pref, isOn)}
                />
                <p className="mt-1.5 text-steel text-xs">{hint}</p>
              </div>
            ))}
          </div>
        </FormProvider>
      )}
      {error && (
        <p role="alert" className="emulator-tone mt-3 text-compact" data-tone="err">
          {error}
        </p>
      )}
    </section>
  )
}

async function prefsGet(owner: ConfigOwner): Promise<WebPrefs> {
  const text = (await overrideGet(owner, WEB_PREFS_FILE_NAME))?.content
  let stored: Partial<Record<keyof WebPrefs, unknown>> | null = null
  try {
    stored = JSON.parse(text || '{}')
  } catch {
    // Somebody wrote something else into it: nothing is set.
  }
  return { scaleFx: stored?.scaleFx === true, retroAchievementsHardcore: stored?.retroAchievementsHardcore === true }
}

function hardcoreRecord() {
  const event = { uid: 'ra-hardcore', source: UsageEventSource.APP, event: UsageEventType.RA_HARDCORE_TOGGLED }
  usageEventRecord(event).catch((error) => console.error('[WebCoreQuickSettings] Not recorded:', error))
}
