/*
 * Draws the three wizard steps with their progress, taken entirely from `currentStep`. Steps
 * before the current one get a check mark, the others their number.
 */
import { Check } from 'lucide-react'
import { useWelcomeWizard, type WelcomeStep } from './WelcomeWizardProvider'

/** The captions below a step's title while step 1, 2 and 3 of the wizard is open. */
const STEPS: { step: WelcomeStep; title: string; captions: [string, string, string] }[] = [
  { step: 1, title: 'Install', captions: ['Emulators', 'Done', 'Done'] },
  { step: 2, title: 'Games', captions: ['Add a folder', 'Choose path', 'Done'] },
  { step: 3, title: 'Library', captions: ['Scan & match', 'Scan & match', 'Review'] },
]

/**
 * `currentStep` counts from 1 and the captions from 0, hence the subtraction. In step 2 the
 * captions read "Done", "Choose path" and "Scan & match", and only the first step has a check
 * mark.
 */
export function StepIndicator() {
  const { currentStep } = useWelcomeWizard()
  return (
    <ol className="welcome-steps">
      {STEPS.map(({ step, title, captions }) => (
        <li
          key={step}
          data-done={step < currentStep || undefined}
          aria-current={step === currentStep ? 'step' : undefined}
        >
          <span className="welcome-step-circle">
            {step < currentStep ? <Check size={18} strokeWidth={3} aria-hidden /> : step}
          </span>
          <span className="font-semibold text-sm">{title}</span>
          <span className="text-steel text-xs">{captions[currentStep - 1]}</span>
        </li>
      ))}
    </ol>
  )
}
