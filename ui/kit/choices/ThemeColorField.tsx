/*
 * Shows a colour's name beside a swatch that opens a picker below it. The ready-made colours and
 * the picker take turns in that space. Both report through the same `onChange`, together with the
 * token, so one handler can serve many fields. The colour itself belongs to the owner: the swatch
 * changes only when a new `currentRgb` comes in.
 */
import { ChevronUp } from 'lucide-react'
import { useState } from 'react'
import { parseColor, type Rgba, type ThemeToken } from '../themeTokens'
import { ColorPickerPanel, type ColorReport } from './ColorPickerPanel'
import { COLOR_PRESETS } from './colorPresets'

interface ThemeColorFieldProps {
  token: ThemeToken
  currentRgb: Rgba
  /** Shows the ready-made colours while the picker is closed. */
  showColorPalette?: boolean
  onChange: (token: ThemeToken, color: ColorReport) => void
}

/** One colour of the theme editor. */
export function ThemeColorField({ token, currentRgb, showColorPalette = false, onChange }: ThemeColorFieldProps) {
  // The picker is mounted only while this is true, so each opening starts it from the `currentRgb`
  // of that moment.
  const [isPickerOpen, setIsPickerOpen] = useState(false)
  const { r, g, b, a } = currentRgb
  // With `showColorPalette` set, opening the picker hides the ready-made colours and turns the
  // accent line into a plain one; closing it brings both back.
  const isPaletteShown = showColorPalette && !isPickerOpen
  return (
    <div className="py-1">
      <div
        className={`flex h-6 items-center justify-between gap-2 border-b ${isPaletteShown ? 'border-accent' : 'border-line'}`}
      >
        <span title={token.label} className="truncate text-xs">
          {token.label}
        </span>
        <button
          type="button"
          tabIndex={-1}
          aria-label={isPickerOpen ? `Close the picker of ${token.label}` : `Pick ${token.label}`}
          className={isPickerOpen ? 'shrink-0 hover:text-bright' : 'kit-swatch shrink-0'}
          style={isPickerOpen ? undefined : { background: `rgba(${r}, ${g}, ${b}, ${a})` }}
          onClick={() => setIsPickerOpen(!isPickerOpen)}
        >
          {isPickerOpen && <ChevronUp size={14} aria-hidden />}
        </button>
      </div>
      {isPickerOpen && (
        <div className="py-2">
          <ColorPickerPanel currentRgb={currentRgb} onChange={(color) => onChange(token, color)} />
        </div>
      )}
      {isPaletteShown && (
        <div className="grid max-w-44 grid-cols-[repeat(9,auto)] justify-between gap-y-1 py-2">
          {COLOR_PRESETS.map((preset) => (
            <button
              key={preset}
              type="button"
              tabIndex={-1}
              aria-label={`${token.label} ${preset}`}
              className="kit-swatch"
              style={{ background: preset }}
              onClick={() => onChange(token, { rgb: parseColor(preset) })}
            />
          ))}
        </div>
      )}
    </div>
  )
}
