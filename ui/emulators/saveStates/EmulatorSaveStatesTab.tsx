/*
 * Lists one auto-save row for each system that `autoSaveSystemsOf` finds for the installed cores.
 * The rows read and store their settings themselves; this tab only chooses between them and two
 * explanations for an empty list.
 */
import type { Emulator, LaunchEmulator } from '../../../common/records'
import { EmptyState } from '../../kit/EmptyState'
import { AutoSaveSystemRow } from './AutoSaveSystemRow'
import { autoSaveSystemsOf } from './autoSaveSystems'

interface EmulatorSaveStatesTabProps {
  emulator: Emulator
  userEmulator: LaunchEmulator
}

/** The tab "Save states" of the in-app emulator: the auto-save interval of each system. */
export function EmulatorSaveStatesTab({ emulator, userEmulator }: EmulatorSaveStatesTabProps) {
  // Null and an empty array mean different things here: null asks the player to install cores,
  // while an empty array says that the cores present have no usable system. Each system code
  // occurs once, so it can serve as the row key.
  const systems = autoSaveSystemsOf(emulator, userEmulator)
  return (
    <div className="flex max-w-3xl flex-col gap-4">
      <div>
        <h2 className="font-semibold text-base text-bright">Auto-save (On/Off)</h2>
        <p className="mt-1 text-compact text-steel">Toggle auto-save and interval (15–120s) for each system.</p>
      </div>
      {!systems && (
        <EmptyState title="No cores installed yet. Install cores from the Cores tab, then set auto-save per system here." />
      )}
      {systems?.length === 0 && (
        <EmptyState title="Installed cores have no linked systems in the catalog. Try syncing or reinstalling cores." />
      )}
      <div className="flex flex-col gap-2">
        {systems?.map((system) => (
          <AutoSaveSystemRow key={system.systemCode} {...system} />
        ))}
      </div>
    </div>
  )
}
