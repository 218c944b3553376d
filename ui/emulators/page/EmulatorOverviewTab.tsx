/*
 * Shows the folder settings of one installed emulator and, for an emulator that works through
 * cores, a prompt while its core list is empty. The prompt's button only calls `onCoresOpen`, so
 * the parent decides how the cores are reached. Choosing and storing folders is left to
 * `EmulatorPathEditor`; this code just picks which fields it offers.
 */
import type { LaunchEmulator } from '../../../common/records'
import { AlertBox } from '../../kit/AlertBox'
import { TextButton } from '../../kit/ComponentKit'
import { isCoreFrontend } from '../emulatorKinds'
import { EmulatorPathEditor } from '../paths/EmulatorPathEditor'

interface EmulatorOverviewTabProps {
  userEmulator: LaunchEmulator
  onCoresOpen: () => void
}

/** The tab "Overview": the folders of an installed emulator, and a hint when it has no cores. */
export function EmulatorOverviewTab({ userEmulator, onCoresOpen }: EmulatorOverviewTabProps) {
  // Decides both the hint and the fields: an emulator with cores gets no saves field here.
  const hasCores = isCoreFrontend(userEmulator.emulator ?? {})
  return (
    <div className="flex max-w-3xl flex-col gap-5">
      {hasCores && userEmulator.cores.length === 0 && (
        <AlertBox
          type="info"
          title="No core is installed yet."
          message="Each core runs the games of some systems. Install one for every system that you play."
        >
          <TextButton className="mt-2 text-compact" onClick={onCoresOpen}>
            Choose cores
          </TextButton>
        </AlertBox>
      )}
      <section className="kit-card p-6">
        <EmulatorPathEditor
          userEmulator={userEmulator}
          fields={hasCores ? ['path', 'pathData'] : ['path', 'pathData', 'pathSaves']}
        />
      </section>
    </div>
  )
}
