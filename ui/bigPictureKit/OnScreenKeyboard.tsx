import { useState } from 'react'
import type { InputAction } from '../input/InputBus'
import { useLiveState } from './useLiveState'

const layouts = {
  letters: [[...'QWERTYUIOP'], [...'ASDFGHJKL'], [...'ZXCVBNM'], ['123', 'SPACE']],
  numbers: [[...'1234567890'], [...'-/:;()&@"'], [...".,?!'#+="], ['ABC', 'SPACE']],
}

interface KeyPlace {
  row: number
  column: number
}

interface OnScreenKeyboardOptions {
  text: string
  onChange: (text: string) => void
  /** Further keys of the last row, such as "SEARCH". The last one is the main one. */
  commands: Record<string, () => void>
  /** The command that gives something up. It looks like a warning. */
  commandWarning?: string
}

/**
 * The keys of the screen's keyboard and the one that the gamepad stands on. `actionHandle` answers "top" for "up" from the
 * first row, where the dialog may have something above the keys.
 */
export function useOnScreenKeyboard({ text, onChange, commands, commandWarning }: OnScreenKeyboardOptions) {
  const [layout, setLayout] = useState<keyof typeof layouts>('letters')
  const [place, placeSet, placeGet] = useLiveState<KeyPlace>({ row: 0, column: 0 })
  const rows = layouts[layout].map((keys, row, { length }) =>
    row === length - 1 ? [...keys, ...Object.keys(commands)] : keys,
  )

  const keyPress = (key: string) => {
    if (key === '123') setLayout('numbers')
    else if (key === 'ABC') setLayout('letters')
    else if (key === 'SPACE') onChange(`${text} `)
    else if (commands[key]) commands[key]()
    else onChange(`${text}${key}`)
  }
  const rowSet = (row: number) => {
    placeSet({ row, column: Math.min(placeGet().column, rows[row]!.length - 1) })
  }
  const actionHandle = (action: InputAction): 'top' | undefined => {
    const { row, column } = placeGet()
    const { length } = rows[row]!
    const key = rows[row]![column]
    if (action === 'confirm' && key) keyPress(key)
    else if (action === 'moveLeft') placeSet({ row, column: (column - 1 + length) % length })
    else if (action === 'moveRight') placeSet({ row, column: (column + 1) % length })
    else if (action === 'moveUp' && row === 0) return 'top'
    else if (action === 'moveUp') rowSet(row - 1)
    else if (action === 'moveDown') rowSet(Math.min(rows.length - 1, row + 1))
    return undefined
  }
  return { rows, place, placeSet, keyPress, actionHandle, commandWarning }
}

interface OnScreenKeyboardProps {
  keyboard: ReturnType<typeof useOnScreenKeyboard>
  isFocused: boolean
  /** The pointer has come to a key. */
  onFocus: () => void
}

const keyLabel = (key: string) => (key === '123' ? '123 · #' : key)

/** For those who have no keyboard within reach. */
export const OnScreenKeyboard = ({ keyboard, isFocused, onFocus }: OnScreenKeyboardProps) => (
  <fieldset aria-label="Keyboard" className="bp-keyboard">
    {keyboard.rows.map((keys, row) => (
      <div key={keys[0]} className="bp-keyboard-row">
        {keys.map((key, column) => (
          <button
            key={key}
            type="button"
            tabIndex={-1}
            className="bp-key"
            data-wide={key.length > 1 || undefined}
            data-warning={key === keyboard.commandWarning || undefined}
            data-main={(row === keyboard.rows.length - 1 && column === keys.length - 1) || undefined}
            data-highlighted={
              (isFocused && row === keyboard.place.row && column === keyboard.place.column) || undefined
            }
            onPointerMove={() => {
              keyboard.placeSet({ row, column })
              onFocus()
            }}
            onClick={() => keyboard.keyPress(key)}
          >
            {keyLabel(key)}
          </button>
        ))}
      </div>
    ))}
  </fieldset>
)
