/*
 * Draws the form fields of one file that runs in an emulator: its title, the emulator to use
 * instead of the usual one and, for one system, a command file. The fields write to the file's row
 * in the surrounding form by name, while the choices of emulator come from a shared store, grouped
 * by system.
 */
import { Apple, AppWindow, Globe, type LucideIcon, Terminal } from 'lucide-react'
import { useMemo } from 'react'
import { OsType, SystemCodeType } from '../../../common/enumerations'
import { FormSelect, FormTextInput, type SelectOption } from '../../kit/ComponentKit'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { MENU_Z_INDEX } from './ControlsTab'
import type { UserFileRow } from './gameSettings'

/**
 * The index in the name must be that of the file in the form's list. With userFiles.0 the title
 * field writes to userFiles.0.title.
 */
export interface FileFieldsProps {
  file: UserFileRow
  /** Of the file's row in the form. */
  name: `userFiles.${number}`
}

/** A file that an emulator runs. */
export function EmulatorFileFields({ file, name }: FileFieldsProps) {
  const options = useEmulatorOptions(file.systemCode)
  return (
    <div className="edit-file-fields">
      <FormTextInput name={`${name}.title`} label="Display title" required />
      <FormSelect
        name={`${name}.overrideUserEmulatorId`}
        label="Override emulator"
        variant="filter"
        options={options}
        portalZIndex={MENU_Z_INDEX}
      />
      {file.systemCode === SystemCodeType.FMTOWNS && (
        <FormTextInput name={`${name}.emulatorCommands.cmdFile`} label="Command file" required />
      )}
    </div>
  )
}

const OS_ICONS: Partial<Record<OsType, LucideIcon>> = {
  [OsType.WIN]: AppWindow,
  [OsType.MAC]: Apple,
  [OsType.LINUX]: Terminal,
}

function useEmulatorOptions(systemCode: SystemCodeType): SelectOption[] {
  const group = useUserEmulatorStore(({ groupedEmulators }) => groupedEmulators[systemCode])
  return useMemo(() => {
    // Keeps one option for each id, as a select needs distinct values. For the ids a, b, a the
    // result is a, b, with the data of the later a in the first place. A system without a group
    // leaves only the '-' choice, whose null means no override.
    const emulators = new Map((group?.emulators ?? []).map((emulator) => [emulator.id, emulator]))
    return [
      { value: null, label: '-' },
      ...[...emulators.values()].map(({ id, os, path, emulator }) => {
        // A system without an icon of its own gets the globe.
        const Icon = OS_ICONS[os] ?? Globe
        return {
          value: id,
          label: path,
          labelNode: (
            <span className="flex items-center gap-2" title={path}>
              <Icon size={14} aria-hidden className="shrink-0" />
              <span>{emulator?.title}</span>
              <span className="truncate text-hint text-xs">{path}</span>
            </span>
          ),
        }
      }),
    ]
  }, [group])
}
