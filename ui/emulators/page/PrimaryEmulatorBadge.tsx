import { Star } from 'lucide-react'
import type { LaunchEmulator } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { PlainButton } from '../../kit/ComponentKit'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useBusyAction } from '../../state/loader/useBusyAction'

interface PrimaryEmulatorBadgeProps {
  userEmulator: LaunchEmulator
  /** The codes of the systems that the emulator runs, as in "GCUBE, WII". */
  primaryForLabel?: string
}

/** Shows that the emulator is the player's choice for its systems, or a button that makes it so. */
export function PrimaryEmulatorBadge({ userEmulator, primaryForLabel = '' }: PrimaryEmulatorBadgeProps) {
  const [isBusy, run] = useBusyAction()
  const label = primaryForLabel.trim()
  if (userEmulator.primary)
    return (
      <span className="emulator-badge" data-tone="ok" title={label ? `Primary for ${label}` : 'Primary emulator'}>
        <Star size={14} className="fill-current" aria-hidden />
        Primary for {label}
      </span>
    )
  const primarySet = async () => {
    serviceAnswerOrThrow(await ipc.apiVantor.userEmulatorUpdate(userEmulator.id, { primary: true }))
    await useUserEmulatorStore.getState().syncAfterInstall()
  }
  return (
    <PlainButton
      disabled={isBusy}
      title={label ? `Set as primary for ${label}` : 'Set as primary emulator'}
      onClick={() => run(primarySet)}
    >
      <Star size={15} aria-hidden />
      {label ? `Set primary for ${label}` : 'Set primary'}
    </PlainButton>
  )
}
