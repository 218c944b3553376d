import { createContext, type Dispatch, type ReactNode, type SetStateAction, useContext, useMemo, useState } from 'react'

export type WelcomeStep = 1 | 2 | 3
export type StepThreeView = 'choose-path' | 'organized-import' | 'single-system' | 'no-games'

interface WelcomeWizardValue {
  currentStep: WelcomeStep
  setCurrentStep: Dispatch<SetStateAction<WelcomeStep>>
  stepThreeView: StepThreeView
  setStepThreeView: Dispatch<SetStateAction<StepThreeView>>
  /** The in-app emulator and its first cores are installed. */
  installComplete: boolean
  setInstallComplete: Dispatch<SetStateAction<boolean>>
}

const WelcomeWizardContext = createContext<WelcomeWizardValue | null>(null)

/** Holds the open step of the first-run wizard. */
export function WelcomeWizardProvider({ children }: { children: ReactNode }) {
  const [currentStep, setCurrentStep] = useState<WelcomeStep>(1)
  const [stepThreeView, setStepThreeView] = useState<StepThreeView>('choose-path')
  const [installComplete, setInstallComplete] = useState(false)
  const value = useMemo(
    () => ({ currentStep, setCurrentStep, stepThreeView, setStepThreeView, installComplete, setInstallComplete }),
    [currentStep, stepThreeView, installComplete],
  )
  return <WelcomeWizardContext value={value}>{children}</WelcomeWizardContext>
}

export function useWelcomeWizard(): WelcomeWizardValue {
  const value = useContext(WelcomeWizardContext)
  if (!value) throw new Error('useWelcomeWizard must be used within WelcomeWizardProvider')
  return value
}
