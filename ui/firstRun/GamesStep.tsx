/*
 * Asks whether the player already has ROMs and turns the answer into the view with which the
 * library step starts. Both cards go through `libraryOpen`; the shared wizard state carries the
 * choice across.
 */
import { Compass, FolderPlus } from 'lucide-react'
import { TitledPanel } from '../kit/TitledPanel'
import { ChoiceCard } from './ChoiceCard'
import { type StepThreeView, useWelcomeWizard } from './WelcomeWizardProvider'

const SCAN_TEXT = "We'll scan a folder of ROMs and match them to systems automatically."

export function GamesStep() {
  const { setCurrentStep, setStepThreeView } = useWelcomeWizard()
  // Sets the view along with the step, so that `LibraryStep` does not open with a view left from
  // an earlier visit.
  const libraryOpen = (view: StepThreeView) => {
    setStepThreeView(view)
    setCurrentStep(3)
  }
  return (
    <TitledPanel title="Do you already have ROMs on this machine?" subtitle={SCAN_TEXT}>
      <div className="flex flex-col gap-3">
        <ChoiceCard
          icon={FolderPlus}
          title="I already have ROMs to add"
          description={SCAN_TEXT}
          onClick={() => libraryOpen('choose-path')}
        />
        <ChoiceCard
          icon={Compass}
          title="Not yet - let me look around first"
          description="Skip importing. You can add games anytime from the Folders menu."
          onClick={() => libraryOpen('no-games')}
        />
      </div>
    </TitledPanel>
  )
}
