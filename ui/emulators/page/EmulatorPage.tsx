import { useEffect, useRef } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import type { Emulator, Id, LaunchEmulator } from '../../../common/records'
import { useArrivalFocus } from '../../input/useArrivalFocus'
import { PageCanvas } from '../../kit/PageCanvas'
import { Spinner } from '../../kit/Spinner'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { EmulatorsLoaded } from '../EmulatorsLoaded'
import { EmulatorDetailsView } from './EmulatorDetailsView'
import { EmulatorPageHeader } from './EmulatorPageHeader'
import '../emulators.css'

/** One emulator of the catalogue, whether or not the player has it. */
export function EmulatorPage() {
  const ref = useRef<HTMLDivElement>(null)
  useArrivalFocus(ref, null)
  return (
    <PageCanvas settingsCanvas bleedRight forwardRef={ref}>
      <EmulatorsLoaded>{() => <EmulatorShown />}</EmulatorsLoaded>
    </PageCanvas>
  )
}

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
