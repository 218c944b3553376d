/*
 * Offers the removal of one installed emulator and follows it to its end. Where the emulator lies
 * decides between two jobs: inside the program's own emulators folder it is uninstalled, elsewhere
 * only deregistered. A first press fetches the titles of unsent saves and opens the question, and
 * a second press adds the job to the queue. The buttons stay busy while that job is queued. A
 * listener on the job queue, not the press itself, reports the removal to the parent, because
 * adding a job does not mean that it has run.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { JobType } from '../../../common/enumerations'
import type { Emulator, LaunchEmulator } from '../../../common/records'
import { AlertBox } from '../../kit/AlertBox'
import { DangerButton, SecondaryButton } from '../../kit/ComponentKit'
import { InlineQuestion } from '../../kit/dialog/InlineQuestion'
import { appEmulatorsFolderGet } from '../../state/emulators/emulatorsMissingFind'
import { isPathInside } from '../../state/emulators/isPathInside'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { emulatorJobAdd, useIsRemovalQueued } from '../emulatorJobs'
import { InstallPanel } from './InstallPanel'

interface EmulatorUninstallTabProps {
  emulator: Emulator
  userEmulator: LaunchEmulator
  /** Called when the removal job has completed. */
  onUninstalled: () => void
}

/** An emulator that Vantor installed is deleted from the disk. One that the player registered is only deregistered. */
const WORDS = {
  uninstall: {
    type: JobType.EMULATOR_UNINSTALL,
    verb: 'Uninstall',
    text: (title: string) =>
      `This will remove ${title} from your computer. All configuration files and data in the emulator folder will be permanently deleted. Your saves are copied first.`,
    warning: 'This action cannot be undone. The emulator folder and all its contents will be deleted.',
  },
  deregister: {
    type: JobType.EMULATOR_DEREGISTER,
    verb: 'Deregister',
    text: (title: string) =>
      `This will deregister ${title} from the application. The emulator files at this location will NOT be deleted.`,
    warning: 'The emulator will be deregistered from the application. Your files will remain at the current location.',
  },
}

export function EmulatorUninstallTab({ emulator, userEmulator, onUninstalled }: EmulatorUninstallTabProps) {
  const [isConfirming, setIsConfirming] = useState(false)
  const [unsentTitles, setUnsentTitles] = useState<string[]>([])
  const [isAdding, run] = useBusyAction()
  // Covers both the time in which a press is being handled and the time in which the job waits or
  // runs, so that a second removal cannot be started in between.
  const isRemoving = useIsRemovalQueued(userEmulator.id) || isAdding
  const isAppManaged = useIsAppManaged(userEmulator.path)
  useRemovalEnd(userEmulator.id, onUninstalled)

  // While the folder is unknown this falls to the words of deregistering. They do no harm, since
  // isKnown then hides the title, replaces the text and disables the button.
  const { type, verb, text, warning } = isAppManaged ? WORDS.uninstall : WORDS.deregister
  const isKnown = isAppManaged !== undefined
  const remove = () => emulatorJobAdd({ type, systemCode: null, options: { userEmulator } })
  // The titles are stored before the question opens, so the warning about unsent saves is there
  // from its first display. If the request fails, the question does not open. Deregistering leaves
  // the files in place and skips the request.
  const ask = async () => {
    if (isAppManaged) setUnsentTitles(await ipc.apiEmulator.savesUnsentGet(userEmulator))
    setIsConfirming(true)
  }
  return (
    <InstallPanel
      title={isKnown ? `${verb} Emulator` : undefined}
      text={isKnown ? text(emulator.title) : 'Looking at where the emulator is installed…'}
      detail={`Location: ${userEmulator.path}`}
    >
      {isConfirming ? (
        <InlineQuestion
          label="Are you sure?"
          className="contents"
          onCancel={() => !isRemoving && setIsConfirming(false)}
        >
          <AlertBox type="info" title="Are you sure?" message={warning} />
          {unsentTitles.length > 0 && (
            <AlertBox
              type="warning"
              title="Some saves are not in the cloud yet"
              message={`${unsentTitles.join(', ')}. Copies stay on this computer, and are sent once the cloud can be reached.`}
            />
          )}
          <div className="flex gap-3">
            <DangerButton className="w-auto!" loading={isRemoving} onClick={() => run(remove)}>
              Yes, {verb}
            </DangerButton>
            <SecondaryButton className="w-auto!" disabled={isRemoving} onClick={() => setIsConfirming(false)}>
              Cancel
            </SecondaryButton>
          </div>
        </InlineQuestion>
      ) : (
        <DangerButton className="w-auto!" loading={isRemoving} disabled={!isKnown} onClick={() => run(ask)}>
          {verb} {emulator.title}
        </DangerButton>
      )}
    </InstallPanel>
  )
}

/** Whether Vantor installed the emulator into its own `emulators` folder. Undefined until that folder is known. */
function useIsAppManaged(path: string): boolean | undefined {
  // Undefined means "not known yet" and must stay distinct from false: it keeps the removal button
  // disabled until the right job can be chosen.
  const [folder, setFolder] = useState<string>()
  useEffect(() => {
    appEmulatorsFolderGet().then(setFolder, (error) =>
      console.error('[EmulatorUninstallTab] The folder of the program is not known:', error),
    )
  }, [])
  return folder === undefined ? undefined : isPathInside(path, folder, ipc.platform)
}

/**
 * The effect event calls the newest onEnd, so a new callback on each render does not subscribe
 * again. The result of onJobCompleted is returned to React as the cleanup of the effect.
 */
function useRemovalEnd(userEmulatorId: string, onEnd: () => void) {
  const onEndLatest = useEffectEvent(onEnd)
  useEffect(
    () =>
      ipc.apiJobQueue.onJobCompleted(({ type, options }) => {
        // Jobs of other kinds and of other emulators arrive here too, hence the check of the type,
        // the optional chaining and the comparison of ids.
        const isRemoval = type === JobType.EMULATOR_UNINSTALL || type === JobType.EMULATOR_DEREGISTER
        if (isRemoval && options?.userEmulator?.id === userEmulatorId) onEndLatest()
      }),
    [userEmulatorId],
  )
}
