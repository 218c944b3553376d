/*
 * Sets the zoom level by hand or hands it over to automatic scaling. The slider moves a draft that
 * lives only in this panel, until Apply Manual passes it to the theme provider. Whenever the level
 * of the provider changes, the draft follows it. Which buttons can be pressed depends on the
 * draft, the level and the mode together.
 */
import { Expand, RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import { ActionButton, PlainButton, RangeSlider } from '../../kit/ComponentKit'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { useThemeSettings } from '../../state/theme/ThemeSettingsProvider'
import { ZOOM_LEVEL_MAX, ZOOM_LEVEL_MIN } from '../../state/theme/themeSettings'

const RESET_LEVEL = 100

/** The zoom of every page: chosen by hand, or following the window. The slider alone changes nothing. */
export function ScalePanel() {
  const { themeSettings, zoomLevelSet, zoomLevelAutoScale } = useThemeSettings()
  const { zoomLevel, zoomMode } = themeSettings
  const [draft, setDraft] = useState(zoomLevel)
  // Covers changes made elsewhere, such as a resized window in automatic mode. A draft that was
  // not applied is given up then.
  useEffect(() => setDraft(zoomLevel), [zoomLevel])
  // Kept apart from the other busy action, so that the icon turns only for automatic scaling and
  // not while a level is applied by hand.
  const [isScaling, autoScaleRun] = useBusyAction()
  const [, run] = useBusyAction()

  const isManual = zoomMode === 'manual'
  // In automatic mode even an untouched slider is pending: at level 110 with a draft of 110,
  // applying still means going over to manual.
  const isPending = !isManual || draft !== zoomLevel
  // The draft counts too. At a manual level of 100 with the slider at 120, Reset stays enabled and
  // brings the slider back.
  const isReset = isManual && zoomLevel === RESET_LEVEL && draft === RESET_LEVEL
  return (
    <section className="kit-card flex flex-col gap-5 p-5">
      <div>
        <h2 className="flex items-center gap-2.5 font-semibold text-bright text-sm">
          <Expand size={16} className="text-accent" aria-hidden />
          App Scale
        </h2>
        <p className="mt-1 text-compact text-steel">
          {isManual
            ? 'Manual scale is active. Window resize will not change app zoom.'
            : 'Auto scale is active. The app zoom updates with window and display size.'}
        </p>
      </div>
      <div className="flex items-center gap-4">
        <span aria-hidden className="text-compact text-steel">
          A
        </span>
        <RangeSlider
          className="flex-1"
          ariaLabel="App scale in percent"
          min={ZOOM_LEVEL_MIN}
          max={ZOOM_LEVEL_MAX}
          step={2.5}
          value={draft}
          onChange={setDraft}
        />
        <span aria-hidden className="font-semibold text-2xl text-steel">
          A
        </span>
        <output className={`w-16 text-right font-mono text-sm ${isPending ? 'text-bright' : 'text-accent'}`}>
          {draft}%
        </output>
      </div>
      <div className="flex flex-wrap gap-3">
        <ActionButton disabled={!isPending} onClick={() => run(() => zoomLevelSet(draft))}>
          Apply Manual
        </ActionButton>
        <PlainButton
          title="Auto-scale based on resolution and OS zoom"
          disabled={isScaling}
          onClick={() => autoScaleRun(zoomLevelAutoScale)}
        >
          <RefreshCw size={14} className={isScaling ? 'animate-spin' : ''} aria-hidden />
          Auto Scale
        </PlainButton>
        <PlainButton
          title="Set manual scale to 100%"
          disabled={isReset}
          onClick={() => {
            // Needed when the level is already 100: it does not change then, so the effect above
            // does not run and a draft of 120 would stay.
            setDraft(RESET_LEVEL)
            void run(() => zoomLevelSet(RESET_LEVEL))
          }}
        >
          Reset
        </PlainButton>
      </div>
    </section>
  )
}
