import { type ReactNode, useEffect, useRef } from 'react'
import { useFocusSteering } from '../input/useFocusSteering'
import { PixelBackdrop } from '../kit/PixelBackdrop'
import { useLayout } from '../state/preferences/LayoutProvider'
import { GamesStep } from './GamesStep'
import { InstallStep } from './InstallStep'
import { LibraryStep } from './LibraryStep'
import { StepIndicator } from './StepIndicator'
import { useHistoryLock } from './useHistoryLock'
import { useMainActionFocus } from './useMainActionFocus'
import { useWelcomeWizard, type WelcomeStep, WelcomeWizardProvider } from './WelcomeWizardProvider'
import './welcome.css'

const STEPS: Record<WelcomeStep, ReactNode> = { 1: <InstallStep />, 2: <GamesStep />, 3: <LibraryStep /> }

/** The first-run wizard: installs the in-app emulator and imports the player's games. */
export const WelcomePage = () => (
  <WelcomeWizardProvider>
    <WelcomeWizard />
  </WelcomeWizardProvider>
)

function WelcomeWizard() {
  const { currentStep } = useWelcomeWizard()
  const { setTitleBarMode } = useLayout()
  const ref = useRef<HTMLDivElement>(null)
  useFocusSteering()
  useMainActionFocus(ref)
  useHistoryLock()
  useEffect(() => {
    setTitleBarMode('minimal')
    return () => setTitleBarMode('default')
  }, [setTitleBarMode])

  return (
    <div className="relative isolate h-full overflow-hidden bg-deep">
      <PixelBackdrop />
      <main className="flex h-full flex-col items-center overflow-y-auto px-6 py-8">
        <div
          ref={ref}
          className={`flex w-[780px] max-w-full flex-col gap-6 ${currentStep === 1 ? 'my-auto' : 'my-[4vh]'}`}
        >
          {currentStep === 1 && <WelcomeHeader />}
          <StepIndicator />
          {STEPS[currentStep]}
        </div>
      </main>
    </div>
  )
}

const WelcomeHeader = () => (
  <header className="text-center">
    <p className="font-bold text-accent text-micro uppercase tracking-[0.16em]">First-time setup</p>
    <h1 className="mt-2 font-semibold text-4xl text-bright tracking-tight">
      Welcome to <span className="theme-gradient bg-clip-text text-transparent">Vantor</span>
    </h1>
    <p className="mx-auto mt-3 max-w-[52ch]">
      Three quick steps to get your emulator installed and your library scanned. You can change everything later from
      Settings.
    </p>
  </header>
)
