import { useEffect } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import type { Emulator, Id, LaunchEmulator } from '../../../common/records'
import { Spinner } from '../../kit/Spinner'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { EmulatorDetailsView } from './EmulatorDetailsView'
import { EmulatorPageFrame } from './EmulatorPageFrame'
import { EmulatorPageHeader } from './EmulatorPageHeader'

/** The page of one emulator of the catalogue, installed or not. */
export const EmulatorPage = () => <EmulatorPageFrame>{() => <EmulatorShown />}</EmulatorPageFrame>

function EmulatorShown() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  const { allEmulators, userEmulators } = useUserEmulatorStore()
  const shown = emulatorResolve(query.get('id'), allEmulators, userEmulators)
  const isMissing = !shown

  useEffect(() => {
    // Replaces the address, because going back would lead here again.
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

/**
 * Finds an emulator by the id of an installation or of the catalogue. An installed emulator that has left the catalogue
 * is shown from its own record.
 */
function emulatorResolve(id: Id | null, emulators: Emulator[], userEmulators: LaunchEmulator[]) {
  const installed = userEmulators.find((userEmulator) => userEmulator.id === id)
  const emulator = emulators.find((candidate) => candidate.id === (installed?.emulatorId ?? id))
  const userEmulator = installed ?? userEmulators.find(({ emulatorId }) => emulatorId === id)
  const shown = emulator ?? (installed?.emulator as Emulator | null | undefined)
  return shown ? ({ emulator: shown, userEmulator } satisfies EmulatorResolved) : null
}
