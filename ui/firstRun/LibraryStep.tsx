/*
 * Shows the last wizard step as one of several views, chosen by `stepThreeView` in the shared
 * wizard state. The trial import and the folder import replace the whole step and return to the
 * choice of path; the other views share a back button that leads to step 2. The dashboard is
 * opened from the closing panel or once the folder import has been queued.
 */
import { FlaskConical, FolderTree } from 'lucide-react'
import { AutoImport } from '../folders/import/AutoImport'
import { BackButton } from '../kit/buttons/BackButton'
import { ActionButton } from '../kit/ComponentKit'
import { TitledPanel } from '../kit/TitledPanel'
import { ChoiceCard } from './ChoiceCard'
import { useDashboardOpen } from './useDashboardOpen'
import { useTrialImport } from './useTrialImport'
import { WelcomeTrialImport } from './WelcomeTrialImport'
import { useWelcomeWizard } from './WelcomeWizardProvider'

export function LibraryStep() {
  const { setCurrentStep, stepThreeView, setStepThreeView } = useWelcomeWizard()
  const dashboardOpen = useDashboardOpen()
  // Called here and not in `WelcomeTrialImport`, so its state outlives that view. It also has to
  // stay above the early returns, because hooks must run in the same order on every render.
  const trialImport = useTrialImport()

  const pathChoose = () => setStepThreeView('choose-path')

  if (stepThreeView === 'single-system') return <WelcomeTrialImport trialImport={trialImport} onBack={pathChoose} />
  if (stepThreeView === 'organized-import')
    return <AutoImport variant="welcome" onBack={pathChoose} onImportQueued={dashboardOpen} />
  // Any view not handled above ends here; all except "no-games" show the two import choices.
  return (
    <>
      {stepThreeView === 'no-games' ? (
        <TitledPanel title="All done" subtitle="Your library is ready.">
          <ActionButton className="h-11 w-full" onClick={dashboardOpen}>
            Continue to dashboard
          </ActionButton>
        </TitledPanel>
      ) : (
        <TitledPanel
          title="How are your ROMs organized?"
          subtitle="Choose the option that fits your needs."
          className="gap-3"
        >
          <ChoiceCard
            icon={FolderTree}
            title="My ROMs are organized by folder (NES, SNES, etc.)"
            description="Use one root folder and mass import matching systems."
            onClick={() => setStepThreeView('organized-import')}
          />
          <ChoiceCard
            icon={FlaskConical}
            title="Let me add one system first to test things out"
            description="Pick one system, select a folder, and continue when it is done."
            onClick={() => {
              // Starts the trial without the system of an earlier visit, which the hook above
              // would otherwise still hold.
              trialImport.systemClear()
              setStepThreeView('single-system')
            }}
          />
        </TitledPanel>
      )}
      <BackButton onClick={() => setCurrentStep(2)} />
    </>
  )
}
