/*
 * Shows the gradient of the theme as a preview, with a picker for each of its colours. The colours
 * are looked up by name among the theme's tokens. A pick sends a new list of tokens to the theme
 * provider, and the values shown here are read from there again, so the panel keeps no copy.
 */
import { PlainButton } from '../../kit/ComponentKit'
import { ColorPickerPanel } from '../../kit/choices/ColorPickerPanel'
import { formatColor, parseColor } from '../../kit/themeTokens'
import { useThemeSettings } from '../../state/theme/ThemeSettingsProvider'

/**
 * The order matters: the preview takes these as its start, middle and end, and the pickers follow
 * in the same row.
 */
const GRADIENT = ['--c-bg-gradient-from', '--c-bg-gradient-mid', '--c-bg-gradient-to']
/**
 * Used only by the preview. A token that the theme lacks gets no picker, since there would be
 * nothing to write to.
 */
const COLOR_MISSING = '#0d1117'

/** The three colours behind every page. They change at once, and are not stored. */
export function BackgroundPanel() {
  const { themeSettings, themeSettingsUpdate } = useThemeSettings()
  const tokenOf = (name: string) => themeSettings.tokens.find((token) => token.name === name)
  const [from, mid, to] = GRADIENT.map((name) => tokenOf(name)?.value ?? COLOR_MISSING)
  const colorSet = (name: string, value: string) => {
    // Makes a new list and a new token instead of changing those in the settings. The other tokens
    // are passed on as they are.
    const tokens = themeSettings.tokens.map((token) => (token.name === name ? { ...token, value } : token))
    themeSettingsUpdate({ ...themeSettings, tokens })
  }
  return (
    <section className="kit-card flex flex-col gap-5 p-5">
      <h2 className="font-semibold text-bright text-sm">Gradient Background</h2>
      <div
        className="h-28 rounded-lg border border-line"
        style={{ background: `radial-gradient(ellipse at 15% 15%, ${from}, ${mid} 40%, ${to})` }}
      />
      <div className="grid gap-5 md:grid-cols-3">
        {GRADIENT.flatMap((name) => tokenOf(name) ?? []).map(({ name, label, value }) => (
          <div key={name} className="flex flex-col gap-2">
            <h3 className="text-compact text-steel">{label}</h3>
            <ColorPickerPanel
              currentRgb={parseColor(value)}
              onChange={({ rgb: { r, g, b, a } }) => colorSet(name, formatColor(r, g, b, a))}
            />
          </div>
        ))}
      </div>
      <div className="flex gap-3">
        <PlainButton disabled>Flatten (Turn Off Gradient)</PlainButton>
        <PlainButton disabled>Save</PlainButton>
      </div>
    </section>
  )
}
