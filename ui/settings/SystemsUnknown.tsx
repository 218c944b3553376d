import { LoadFailure } from '../kit/LoadFailure'
import { Spinner } from '../kit/Spinner'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { useBusyAction } from '../state/loader/useBusyAction'
import { useSystemsStore } from '../state/systems/SystemsStore'

/** Whether the program knows which systems the player can play. Until then, none of them counts as available. */
export function useAreSystemsKnown(): boolean {
  const areEmulatorsLoaded = useUserEmulatorStore(({ isLoaded }) => isLoaded)
  const areSystemsLoaded = useSystemsStore(({ isLoaded }) => isLoaded)
  return areEmulatorsLoaded && areSystemsLoaded
}

/** Stands in the place of what needs the player's systems. */
export function SystemsUnknown({ text }: { text: string }) {
  const isLoading = useUserEmulatorStore((state) => state.isLoading)
  const [, run] = useBusyAction()
  if (isLoading) return <Spinner isLate className="py-16" />
  const retry = () =>
    Promise.all([useUserEmulatorStore.getState().refreshEmulators(), useSystemsStore.getState().initSystems()])
  return <LoadFailure title="Your emulators could not be loaded." text={text} onRetry={() => run(retry)} />
}
