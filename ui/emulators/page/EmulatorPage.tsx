import { useEffect } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import type { Emulator, Id, LaunchEmulator } from '../../../common/records'
import { Spinner } from '../../kit/Spinner'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { EmulatorDetailsView } from './EmulatorDetailsView'
import { EmulatorPageFrame } from './EmulatorPageFrame'
import { EmulatorPageHeader } from './EmulatorPageHeader'

/** One emulator of the catalogue, whether or not the player has it. */
export const EmulatorPage = () => <EmulatorPageFrame>{() => <EmulatorShown />}</EmulatorPageFrame>

function EmulatorShown() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  const { allEmulators, userEmulators } = useUserEmulatorStore()
  const shown = emulatorResolve(query.get('id'), allEmulators, userEmulators)
  const isMissing = !shown

  useEffect(() => {
    // In its place: the way back would lead here again.
    if (isMissing) navigate('/settings/emulators', { replace: true })
  }, [isMissing, navigate])

  if (!shown) return <Spinner isLate className="py-24" />
  return (
    <>
      <EmulatorPageHeader emulatorTitle={shown.emulator.title || 'Emulator'} />
      <EmulatorDetailsView key={shown.emulator.id} {...shown} initialTab={query.get('tab')} />
    </>
  )
}

interface EmulatorResolved {
  emulator: Emulator
  userEmulator?: LaunchEmulator
}

/** The id of an installed emulator or of one of the catalogue. What has left the catalogue keeps the record it had. */
function emulatorResolve(id: Id | null, emulators: Emulator[], userEmulators: LaunchEmulator[]) {
  const installed = userEmulators.find((userEmulator) => userEmulator.id === id)
  const emulator = emulators.find((candidate) => candidate.id === (installed?.emulatorId ?? id))
  const userEmulator = installed ?? userEmulators.find(({ emulatorId }) => emulatorId === id)
  const shown = emulator ?? (installed?.emulator as Emulator | null | undefined)
  return shown ? ({ emulator: shown, userEmulator } satisfies EmulatorResolved) : null
}
