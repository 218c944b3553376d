/*
 * Lets the player browse for the folders of an installed emulator and stores each choice. Every
 * browse button runs one busy action that opens a dialog and hands the result to `pathStore`,
 * which passes it on to `emulatorPathStore`. The rows read their values from `userEmulator`, so a
 * new path appears once the parent passes a changed record. Folders that an emulator uses by
 * default are loaded separately and fill in for empty save and BIOS paths.
 */
import { SystemCodeType } from '../../../common/enumerations'
import type { LaunchEmulator } from '../../../common/records'
import { platformDirname } from '../../kit/format/platformDirname'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { useLoaded } from '../../state/loader/useLoaded'
import { isRetroArch } from '../emulatorKinds'
import { emulatorPathStore, isFirmwareEmulator, type PathFieldName, runsSystem } from './emulatorPaths'
import { PathField } from './PathField'

interface EmulatorPathEditorProps {
  userEmulator: LaunchEmulator
  /**
   * The saves row also needs `path` and `pathData` in this list, because it is drawn inside their
   * group.
   */
  fields?: PathFieldName[]
}

const FIELDS_ALL: PathFieldName[] = ['path', 'pathData', 'pathBios', 'pathSaves']

/** Edits the folders of an installed emulator. Every choice is stored at once. */
export function EmulatorPathEditor({ userEmulator, fields = FIELDS_ALL }: EmulatorPathEditorProps) {
  const [isSaving, run] = useBusyAction()
  const hasField = (field: PathFieldName) => fields.includes(field)
  const hasDefaults = hasField('pathSaves') || hasField('pathBios')
  // The defaults feed only the saves and BIOS rows, so null is passed as the key when neither is
  // asked for.
  const { value: defaults } = useLoaded(defaultFoldersLoader, hasDefaults ? userEmulator : null)
  const isOfRetroArch = Boolean(userEmulator.emulator && isRetroArch(userEmulator.emulator))
  // `||` lets an empty string fall back to the default too. Until the defaults arrive the value
  // can be undefined, which `PathField` shows as "Not set".
  const pathSaves = userEmulator.pathSaves || defaults?.saves
  const pathBios = userEmulator.pathBios || defaults?.bios
  // A blank path becomes undefined, so the firmware dialogs get no start folder instead of an
  // empty one.
  const firmware = userEmulator.pathBios?.trim() || undefined

  // A cancelled dialog yields no path and must change nothing. Without this check
  // `emulatorPathStore` would turn the missing path into null and clear the stored field.
  const pathStore = async (field: PathFieldName, path: string | undefined) => {
    if (path) await emulatorPathStore(userEmulator, field, path)
  }
  // The dialog opens at the first start that is not empty. For saves with no path known and
  // `pathData` set to "/data", that is "/data"; when all starts are empty, it is the "emulators"
  // folder below the app's user data.
  const folderBrowse = (field: PathFieldName, title: string, ...starts: (string | null | undefined)[]) =>
    run(async () => {
      const defaultPath = starts.find(Boolean) ?? `${await ipc.apiApp.appPathGet('userData')}/emulators`
      await pathStore(field, (await ipc.apiFileSystem.folderSelectDialog({ title, defaultPath }))?.folderPath)
    })
  const firmwareFileBrowse = () =>
    run(async () => {
      // The stored value may be the package itself or a folder. A path such as "/fw/PS3UPDAT.PUP"
      // matches whatever its case, and the dialog then starts in the directory that holds it.
      const isFile = firmware?.toLowerCase().endsWith('.pup')
      const chosen = await ipc.apiFileSystem.fileSelectDialog({
        title: 'Select PS3 Firmware (.PUP)',
        defaultPath: isFile ? platformDirname(firmware, ipc.platform) : firmware,
        filters: [{ name: 'PS3 Firmware', extensions: ['pup'] }],
      })
      await pathStore('pathBios', chosen?.filePath)
    })
  const firmwareFolderBrowse = () =>
    run(async () => {
      // Here `pathBios` is a folder, so it serves as the start without a change.
      const start = { title: 'Select Vita Firmware Folder', defaultPath: firmware }
      await pathStore('pathBios', (await ipc.apiFileSystem.folderSelectDialog(start))?.folderPath)
    })

  return (
    <div className="flex flex-col gap-5">
      {hasField('path') && hasField('pathData') && (
        <>
          <PathField
            label="Installation path"
            required
            value={userEmulator.path}
            disabled={isSaving}
            onBrowse={() => folderBrowse('path', 'Select Installation Path', userEmulator.path)}
          />
          <PathField
            label="Data / config path"
            value={userEmulator.pathData}
            disabled={isSaving}
            onBrowse={() => folderBrowse('pathData', 'Select Data/Config Path', userEmulator.pathData)}
          />
          {hasField('pathSaves') && (
            <PathField
              label="Saves path"
              value={pathSaves}
              disabled={isSaving}
              onBrowse={() => folderBrowse('pathSaves', 'Select Saves Path', pathSaves, userEmulator.pathData)}
            />
          )}
        </>
      )}
      {hasField('pathBios') && runsSystem(userEmulator, SystemCodeType.PS3) && (
        <PathField
          label="Firmware file"
          required
          value={userEmulator.pathBios}
          disabled={isSaving}
          onBrowse={firmwareFileBrowse}
        />
      )}
      {hasField('pathBios') && runsSystem(userEmulator, SystemCodeType.PSVITA) && (
        <div>
          <PathField
            label="Firmware folder"
            required
            value={userEmulator.pathBios}
            disabled={isSaving}
            onBrowse={firmwareFolderBrowse}
          />
          <p className="mt-2 text-compact text-steel">
            Place official Sony firmware files in this folder: PSVUPDAT.PUP and PSP2UPDAT.PUP. Vantor does not include
            or host Sony firmware.
          </p>
        </div>
      )}
      {hasField('pathBios') && !isFirmwareEmulator(userEmulator) && (
        <PathField
          label={isOfRetroArch ? 'System / BIOS path' : 'BIOS path'}
          value={pathBios}
          disabled={isSaving}
          onBrowse={() =>
            folderBrowse('pathBios', isOfRetroArch ? 'Select System / BIOS Path' : 'Select BIOS Path', pathBios)
          }
        />
      )}
      {isSaving && <p className="text-compact text-steel">Saving...</p>}
    </div>
  )
}

/** The save and BIOS folders that an emulator uses while the player has chosen none. */
const defaultFoldersLoader = keyedLoaderCreate(
  '[EmulatorPathEditor] The default folders are not known',
  async (userEmulator: LaunchEmulator) => {
    // Picks the first location whose type matches, in the order of `locations`, not of the
    // arguments: with a "system" entry before a "bios" entry, `bios` gets the "system" path. A
    // type that is not listed gives undefined.
    const locations = await ipc.apiEmulator.resourceLocationsGet(userEmulator)
    const folderOf = (...types: string[]) => locations.find(({ type }) => types.includes(type))?.path
    return { saves: folderOf('saves'), bios: folderOf('bios', 'system') }
  },
)
