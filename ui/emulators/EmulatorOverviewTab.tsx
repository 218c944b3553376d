import type { LaunchEmulator } from '../../common/records'
import { EmulatorPathEditor } from './EmulatorPathEditor'
import { isCoreFrontend } from './emulatorKinds'

/** The folders of an installed emulator. */
export const EmulatorOverviewTab = ({ userEmulator }: { userEmulator: LaunchEmulator }) => (
  <section className="kit-card max-w-3xl p-6">
    <EmulatorPathEditor
      userEmulator={userEmulator}
      fields={isCoreFrontend(userEmulator.emulator ?? {}) ? ['path', 'pathData'] : ['path', 'pathData', 'pathSaves']}
    />
  </section>
)
