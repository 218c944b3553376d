/*
 * Draws the launch settings of one PC file as fields of the react-hook-form form around it. `name`
 * is the file's path in the form's values, and the fields hang their own paths on it, so what the
 * player enters lives in the form and is saved by whoever owns that. It has to be rendered inside
 * a form provider. The file's own folder is worked out first and is where the path pickers open.
 */
import { useFormContext } from 'react-hook-form'
import { FormCheckbox, FormTextInput, PathPickerField } from '../../kit/ComponentKit'
import { platformDirname } from '../../kit/format/platformDirname'
import type { FileFieldsProps } from './EmulatorFileFields'
import type { GameSettings } from './gameSettings'

const PROGRAMS = [
  { name: 'Programs and scripts', extensions: ['exe', 'bat', 'cmd', 'ps1'] },
  { name: 'All files', extensions: ['*'] },
]

/** A PC game, which runs by itself. */
export function PcFileFields({ file, name }: FileFieldsProps) {
  const { watch } = useFormContext<GameSettings>()
  // `as const` keeps the path a literal type, so `watch` can tell the type of what lies there. A
  // `name` of `files.0` would give `files.0.emulatorCommands.nativePc`.
  const options = `${name}.emulatorCommands.nativePc` as const
  // Subscribes to the options, so the checkboxes follow each change. `preLaunch.waitForExit` is
  // read below without a guard: the form's values must hold a `preLaunch` object for every PC
  // file.
  const { useWindowsShell, preLaunch } = watch(options)
  // Undefined for a file without a path, which leaves the pickers without a starting folder.
  const folder = file.path ? platformDirname(file.path, ipc.platform || 'win32') : undefined
  const folderField = { browseMode: 'folder', defaultPath: folder } as const
  return (
    <>
      <div className="edit-file-fields">
        <FormTextInput name={`${name}.title`} label="Display title" required />
        <FormTextInput name={`${options}.args`} label="Launch arguments" />
        <PathPickerField name={`${options}.cwd`} label="Working directory override" {...folderField} />
      </div>
      {ipc.platform === 'win32' ? (
        <FormCheckbox
          name={`${options}.useWindowsShell`}
          label="Launch through Windows shell (for games that need a console window)"
          variant="accent"
          checked={useWindowsShell === true}
        />
      ) : (
        <p className="text-compact text-steel">
          Launch arguments, working directory and pre-launch command take effect on Windows only.
        </p>
      )}
      <fieldset className="edit-pre-launch">
        <legend className="kit-field-label">Pre-launch command</legend>
        <FormCheckbox
          name={`${options}.preLaunch.waitForExit`}
          label="Wait for pre-launch to exit before starting game"
          variant="accent"
          checked={preLaunch.waitForExit}
        />
        <div className="edit-file-fields">
          <PathPickerField
            name={`${options}.preLaunch.command`}
            label="Command path"
            browseMode="file"
            defaultPath={folder}
            filters={PROGRAMS}
          />
          <FormTextInput name={`${options}.preLaunch.args`} label="Command args" />
          <PathPickerField name={`${options}.preLaunch.cwd`} label="Pre-launch cwd override" {...folderField} />
        </div>
      </fieldset>
    </>
  )
}
