/*
 * Follows the installation of the in-app emulator and its default cores during the first run.
 * `useSetupParts` derives a list of parts from the emulator and job queue stores, and the step
 * renders them and passes their texts to `useWebEmulatorSetup`, which reports a problem or offers
 * a retry. A problem takes precedence over success: the button to the next step appears only when
 * the setup is complete and no problem is reported.
 */
import { ArrowRight, Check, Circle, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { useNavigate } from 'react-router'
import { JobStatus, JobType } from '../../common/enumerations'
import type { EmulatorCore, Job } from '../../common/records'
import { AlertBox } from '../kit/AlertBox'
import { ActionButton, PlainButton } from '../kit/ComponentKit'
import { Spinner } from '../kit/Spinner'
import { TitledPanel } from '../kit/TitledPanel'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { useJobQueueStore } from '../state/jobs/JobQueueStore'
import { jobStatusText } from '../state/jobs/jobTexts'
import { firstRunLeave } from '../state/start/firstRun'
import { useWebEmulatorSetup } from './useWebEmulatorSetup'
import { useWelcomeWizard } from './WelcomeWizardProvider'
import { defaultCoresGet, isWebCoreInstalled, userWebEmulatorGet, webEmulatorGet } from './webEmulatorSetup'
import { welcomeDefaultCores } from './welcomeSystems'

/**
 * Derived anew on each render by `stateOf`; nothing stores it.
 */
type PartState = 'waiting' | 'working' | 'done' | 'failed'

interface SetupPart {
  id: string
  title: string
  detail: string
  state: PartState
  /**
   * The status shown at the end of the row, with a percentage while a job reports one.
   */
  text: string
}

/** The in-app emulator and its first cores install themselves; the player watches. */
export function InstallStep() {
  const { installComplete, setCurrentStep } = useWelcomeWizard()
  const navigate = useNavigate()
  const emulatorsOpen = () => {
    firstRunLeave()
    navigate('/settings/emulators')
  }
  const parts = useSetupParts(installComplete)
  // The hook gets the texts as one string, for example "Installed,Waiting". It changes whenever a
  // part's status text or rounded percentage does.
  const { problem, retry } = useWebEmulatorSetup(parts.map(({ text }) => text).join())
  // While an install job still runs, "Retry" would only wait for the same job.
  const canRetry = problem?.type === 'error' || parts.length === 0
  return (
    <TitledPanel
      title="Install your first emulator"
      subtitle="Vantor brings an emulator of its own, which plays your games in this window. We'll handle the download for you."
    >
      {problem ? (
        <AlertBox {...problem} />
      ) : installComplete ? (
        <AlertBox type="success" title="Vantor emulator and selected cores installed successfully!" />
      ) : (
        <AlertBox type="info" title="Installing Vantor emulator and cores" />
      )}
      {parts.length > 0 && (
        <ul className="welcome-parts">
          {parts.map((part) => (
            <SetupPartRow key={part.id} {...part} />
          ))}
        </ul>
      )}
      {/* Reserves the height of the buttons, so that the panel does not grow under the pointer when they appear. */}
      <div className="flex min-h-11 flex-wrap items-center gap-3">
        {problem ? (
          <>
            <ActionButton onClick={emulatorsOpen}>Go to Vantor Emulators</ActionButton>
            {canRetry && <PlainButton onClick={() => retry()}>Retry</PlainButton>}
          </>
        ) : (
          installComplete && (
            <ActionButton className="h-11 w-full" onClick={() => setCurrentStep(2)}>
              Continue <ArrowRight size={18} aria-hidden />
            </ActionButton>
          )
        )}
      </div>
    </TitledPanel>
  )
}

/**
 * Typed as a full record, so a new `PartState` does not compile until it has an icon.
 */
const PART_ICONS: Record<PartState, ReactNode> = {
  waiting: <Circle size={18} aria-hidden />,
  working: <Spinner size={18} />,
  done: <Check size={18} strokeWidth={3} aria-hidden />,
  failed: <TriangleAlert size={18} aria-hidden />,
}

const SetupPartRow = ({ title, detail, state, text }: SetupPart) => (
  <li data-state={state}>
    {PART_ICONS[state]}
    <span className="truncate font-medium text-bright">{title}</span>
    <span className="min-w-0 flex-1 truncate text-steel text-xs">{detail}</span>
    <span className="text-xs tabular-nums">{text}</span>
  </li>
)

/** The in-app emulator and its default cores, each with the progress of its install job. */
function useSetupParts(installComplete: boolean): SetupPart[] {
  const emulators = useUserEmulatorStore()
  const { jobQueueInfo, jobProgress, finishedJobs } = useJobQueueStore()
  // Without the in-app emulator in the store there are no parts. The step then hides the list, and
  // a problem of any type can be retried.
  const webEmulator = webEmulatorGet(emulators)
  if (!webEmulator) return []
  const userEmulator = userWebEmulatorGet(emulators)

  // Checks the sources in a fixed order: installed or completed, then running, then failed, then
  // waiting. `isMatch` must recognise the part's job both in the queue and among the finished
  // jobs.
  const stateOf = (isInstalled: boolean, isMatch: (job: Job) => boolean): Pick<SetupPart, 'state' | 'text'> => {
    // Takes the last match, so a later attempt outweighs an earlier one. A completed job counts as
    // done even if the emulator store does not list the part yet.
    const finished = Object.values(finishedJobs).findLast(isMatch)
    if (isInstalled || installComplete || finished?.status === JobStatus.COMPLETED)
      return { state: 'done', text: 'Installed' }
    const job = jobQueueInfo.jobs.find(isMatch)
    if (job?.status === JobStatus.RUNNING) {
      // A running job may have no progress entry yet. A percentage of 41.6 adds "42%" to the
      // status text; 0 or a missing one adds nothing.
      const { stage, percent } = jobProgress[job.id] ?? {}
      const text = jobStatusText(job, stage)
      return { state: 'working', text: percent ? `${text} ${Math.round(percent)}%` : text }
    }
    // A finished job that did not complete counts as failed only while no matching job is queued.
    // After a retry the new job therefore shows "Waiting" instead of the old failure.
    return !job && finished ? { state: 'failed', text: 'Failed' } : { state: 'waiting', text: 'Waiting' }
  }

  // The emulator comes first, then its cores. Jobs are matched by type and by the id in their
  // options, since several core installs can be queued together.
  return [
    {
      id: webEmulator.id,
      title: `${webEmulator.title} emulator`,
      detail: '',
      ...stateOf(
        userEmulator !== undefined,
        ({ type, options }) => type === JobType.EMULATOR_REGISTER && options?.emulator?.id === webEmulator.id,
      ),
    },
    ...defaultCoresGet(webEmulator).map((core) => ({
      id: core.id,
      title: systemTitleOf(core) ?? core.title,
      detail: core.title,
      ...stateOf(
        isWebCoreInstalled(userEmulator, core.id),
        ({ type, options }) => type === JobType.EMULATOR_CORE_INSTALL && options?.core?.id === core.id,
      ),
    })),
  ]
}

/** The title of the system for which the wizard installs this core. */
function systemTitleOf({ id, systemEmulatorCores }: EmulatorCore): string | undefined {
  // Gives undefined when the core is not among the wizard's defaults or lacks that system; the
  // caller then shows the core's own title.
  const systemCode = welcomeDefaultCores.find(({ coreId }) => coreId === id)?.systemCode
  return systemEmulatorCores.find(({ system }) => system.code === systemCode)?.system.title
}
