/*
 * Lays out the theme page as three tabs, for scale, colours and background. The page holds no
 * state and passes nothing down: the panels for scale and background reach the theme settings
 * through a hook of their own. Another group of theme settings can therefore be added as one more
 * tab with its panel, without touching the others.
 */
import { Expand, PaintBucket, Palette } from 'lucide-react'
import { PlainButton } from '../../kit/ComponentKit'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { Tabs } from '../../kit/Tabs'
import { BackgroundPanel } from './BackgroundPanel'
import { ScalePanel } from './ScalePanel'

/** The scale of the whole program, and its colours. */
export function ThemeSettingsPage() {
  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader variant="accent" title="Theme" subTitle="Scale, colors, and background" />
      <Tabs
        className="max-w-4xl"
        classNameBody="overflow-visible! pt-2"
        tabs={[
          { key: 'scale', label: 'App Scale', icon: Expand, body: <ScalePanel /> },
          { key: 'colors', label: 'Colors', icon: Palette, body: <ColorsPanel /> },
          { key: 'bg', label: 'Background', icon: PaintBucket, body: <BackgroundPanel /> },
        ]}
      />
    </PageCanvas>
  )
}

function ColorsPanel() {
  return (
    <section className="kit-card flex flex-wrap items-center gap-4 p-5">
      <PlainButton disabled>Open theme editor</PlainButton>
      <p className="text-compact text-steel">Advanced theme settings coming soon...</p>
    </section>
  )
}
