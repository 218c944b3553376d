import { useState } from 'react'
import { RgbaColorPicker } from 'react-colorful'
import type { Rgba } from '../themeTokens'

/** Alpha counts as 1 when it is missing. */
export interface ColorReport {
  rgb: Omit<Rgba, 'a'> & { a?: number }
}

interface ColorPickerPanelProps {
  /** Where the picker starts. It keeps its own colour from then on. */
  currentRgb: Rgba
  onChange: (color: ColorReport) => void
}

export function ColorPickerPanel({ currentRgb, onChange }: ColorPickerPanelProps) {
  const [rgb, setRgb] = useState(currentRgb)
  return (
    <RgbaColorPicker
      style={{ width: '100%', height: 150 }}
      color={rgb}
      onChange={(color) => {
        setRgb(color)
        onChange({ rgb: color })
      }}
    />
  )
}
