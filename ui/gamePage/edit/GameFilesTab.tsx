/*
 * Shows a card for each file of the game, with its path, a button for the default launch and the
 * fields that fit its system. Rows and default are read from the form of the dialog around it, and
 * changes go back there, so nothing is sent from here.
 */
import { Check } from 'lucide-react'
import { useFormContext } from 'react-hook-form'
import { SystemCodeType } from '../../../common/enumerations'
import { EmulatorFileFields } from './EmulatorFileFields'
import type { GameSettings } from './gameSettings'
import { PcFileFields } from './PcFileFields'

/** How each file of the game is called and started, and which one starts without a question. */
export function GameFilesTab() {
  const { watch, setValue } = useFormContext<GameSettings>()
  // Watching the whole form draws the cards anew on each change, which keeps the pressed state of
  // the buttons current.
  const { userFiles, defaultUserFileId } = watch()
  return userFiles.map((file, index) => {
    // One id is stored for the whole game, so choosing another file releases the former one.
    // Pressing the chosen one sets null.
    const isDefault = file.id === defaultUserFileId
    const Fields = file.systemCode === SystemCodeType.PC ? PcFileFields : EmulatorFileFields
    return (
      <section key={file.id} className="kit-card edit-file" aria-label={file.path}>
        <header className="edit-file-header">
          <h3 className="edit-file-path" title={file.path}>
            {file.path}
          </h3>
          <button
            type="button"
            className="edit-file-default"
            aria-pressed={isDefault}
            title={isDefault ? 'Click to clear default launch file' : undefined}
            onClick={() => setValue('defaultUserFileId', isDefault ? null : file.id)}
          >
            {isDefault && <Check size={13} strokeWidth={3} aria-hidden />}
            {isDefault ? 'Default Launch' : 'Set as default'}
          </button>
        </header>
        <Fields file={file} name={`userFiles.${index}`} />
      </section>
    )
  })
}
