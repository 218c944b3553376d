/*
 * Shows each registered tracker in a tab with no emulator behind it, fed only by the controls
 * beside it. A control reports its part, PreviewPanel merges that into the extensions under the
 * tracker's key, and the tracker gets them as a prop. The clock and the run state report on
 * mounting; scene, kind of play and alert report only on a click. Meanwhile the panel's content is
 * measured and compared with HEIGHT_MAX.
 */
import { Suspense, useCallback, useLayoutEffect, useRef, useState } from 'react'
import { PlainButton } from '../../kit/ComponentKit'
import { PageCanvas } from '../../kit/PageCanvas'
import { Spinner } from '../../kit/Spinner'
import { VerticalTabs } from '../../kit/VerticalTabs'
import { BEZEL_DESIGN_WIDTH } from '../BezelFit'
import type { BezelExtensions } from '../kit/TrackerViewProps'
import { listTrackerRegistrations, type TrackerRegistration } from '../trackerRegistry'
import { ChoiceRow } from './ChoiceRow'
import { ClockControl } from './ClockControl'
import { RunStateControl } from './RunStateControl'
import { presets, type RunPreset, SMART_BEZEL_PREVIEWS } from './smartBezelPreviews'

/** What a column beside the game has room for. */
const HEIGHT_MAX = 950

/** Every tracker with a made-up game, to see its panel at any point of a run without playing. */
export function SmartBezelPreviewPage() {
  return (
    <PageCanvas
      heading="Smart Bezels"
      settingsCanvas
      bleedRight
      containScrollInChildren
      skipCanvasTopPadding
      skipCanvasBottomPadding
    >
      <VerticalTabs
        tabs={listTrackerRegistrations().map(({ raGameId, registration }) => ({
          id: String(raGameId),
          title: SMART_BEZEL_PREVIEWS[raGameId]?.title ?? `RA ${raGameId}`,
          anchor: `bezel-${raGameId}`,
          body: <PreviewPanel key={raGameId} raGameId={raGameId} registration={registration} />,
        }))}
      />
    </PageCanvas>
  )
}

interface PreviewPanelProps {
  raGameId: number
  registration: TrackerRegistration
}

function PreviewPanel({ raGameId, registration: { component: View, pollMs } }: PreviewPanelProps) {
  // Undefined until the first report. Reports are merged by an updater function, since the clock
  // and the run state can both report right after mounting and the later would otherwise wipe out
  // the earlier.
  const [extensions, setExtensions] = useState<BezelExtensions>()
  const { ref, height } = useContentHeight()
  const preview = SMART_BEZEL_PREVIEWS[raGameId]
  // Without a preview none of the controls is drawn, so nothing gets reported under the fallback
  // key.
  const key = preview?.trackerKey ?? ''
  /** Each control sets its own part. */
  const onReport = (part: Record<string, unknown>) =>
    setExtensions((current) => ({ [key]: { ...current?.[key], ...part } }))
  // The tracker is drawn at its design width in a column that scrolls by itself, so a panel that
  // is too high can still be seen in full. A height of 0 means that nothing is measured yet and
  // shows as a dash.
  return (
    <div className="flex h-full min-h-0 gap-8">
      <h2 className="sr-only">{preview?.title}</h2>
      <div className="h-full shrink-0 overflow-y-auto overflow-x-hidden bg-black" style={{ width: BEZEL_DESIGN_WIDTH }}>
        <div ref={ref} className="flex flex-col" style={{ width: BEZEL_DESIGN_WIDTH }}>
          <Suspense fallback={<Spinner isLate className="py-20" />}>
            <View emulator={null} bezelTestMode autoPoll={false} pollMs={pollMs} bezelExtensions={extensions} />
          </Suspense>
        </div>
      </div>
      <div className="flex w-[30rem] min-w-0 flex-col gap-6 py-5">
        <p className="font-mono text-sm">
          <span className={height > HEIGHT_MAX ? 'text-red-400' : 'text-emerald-400'}>
            {height === 0 ? '—' : `${height}px`}
          </span>
          <span className="text-hint"> / {HEIGHT_MAX}</span>
        </p>
        {preview?.hasClock && <ClockControl onReport={(clockPreview) => onReport({ clockPreview })} />}
        {preview?.hasScenes && <SceneControl {...preview} onReport={(previewPreset) => onReport({ previewPreset })} />}
        {preview && !preview.hasScenes && (
          <RunStateControl
            ariaLabel={preview.label}
            initial={preview.progress}
            presets={preview.presets}
            onReport={(progressPreview) => onReport({ progressPreview })}
          />
        )}
        {preview?.hasAdventure && <AdventureControl onReport={(adventurePreview) => onReport({ adventurePreview })} />}
        {preview?.hasAlert && <AlertControl onReport={(alertPreview) => onReport({ alertPreview })} />}
      </div>
    </div>
  )
}

interface SceneControlProps {
  label: string
  progress: number
  presets: readonly RunPreset[]
  onReport: (scene: number) => void
}

function SceneControl({ label, progress, presets, onReport }: SceneControlProps) {
  // The start value is marked but not reported, so it has to be the scene that the tracker shows
  // when it is given no preset.
  const [scene, setScene] = useState(progress)
  return (
    <section className="flex flex-col gap-3">
      <h3 className="font-semibold text-bright text-sm">{label}</h3>
      <ChoiceRow
        choices={presets}
        value={scene}
        onChange={(chosen) => {
          setScene(chosen)
          onReport(chosen)
        }}
      />
    </section>
  )
}

const KINDS_OF_PLAY = presets(['Action', 0], ['Adventure', 1])

function AdventureControl({ onReport }: { onReport: (isAdventure: boolean) => void }) {
  // Starts at "Action" without a report; the tracker hears true or false only once a button is
  // clicked.
  const [kind, setKind] = useState(0)
  return (
    <ChoiceRow
      choices={KINDS_OF_PLAY}
      value={kind}
      onChange={(chosen) => {
        setKind(chosen)
        onReport(chosen === 1)
      }}
    />
  )
}

function AlertControl({ onReport }: { onReport: (isAlert: boolean) => void }) {
  const [isAlert, setIsAlert] = useState(false)
  return (
    <PlainButton
      size="small"
      aria-pressed={isAlert}
      className="self-start"
      onClick={() => {
        // Both calls use the value of the same render, so the button and the tracker get the same
        // new state.
        setIsAlert(!isAlert)
        onReport(!isAlert)
      }}
    >
      {isAlert ? 'Clear alert' : 'Trigger alert'}
    </PlainButton>
  )
}

/** How high the panel's cards are, whatever room they have. */
function useContentHeight() {
  const wrapper = useRef<HTMLDivElement | null>(null)
  const [height, setHeight] = useState(0)
  // Must keep its identity: `ref` depends on it, and with a new ref function on each render React
  // would detach and reattach the observer every time.
  const measure = useCallback(() => {
    // The tracker may still be loading, and then there is no panel to find; the wrapper's own
    // height serves instead.
    const panel = wrapper.current?.querySelector<HTMLElement>('[data-tracker-panel]')
    // The first child is measured because the panel's own scrollHeight is never less than the
    // height it was stretched to.
    const content = panel?.firstElementChild
    // This runs after every render, and setting the state renders again. It comes to rest because
    // React stops once the rounded number stays the same.
    setHeight(Math.round(content?.scrollHeight ?? wrapper.current?.scrollHeight ?? 0))
  }, [])
  const ref = useCallback(
    (element: HTMLDivElement | null) => {
      wrapper.current = element
      if (!element) return
      // Catches changes of size that come without a render of this component, such as the tracker
      // appearing in place of the spinner.
      const observer = new ResizeObserver(measure)
      observer.observe(element)
      // React 19 calls this cleanup on detaching, instead of calling the ref with null.
      return () => observer.disconnect()
    },
    [measure],
  )
  // A changed preview can change what is in the panel without changing its size.
  useLayoutEffect(measure)
  return { ref, height }
}
