import { type ReactNode, useEffect, useRef } from 'react'
import { isFocusSteered } from '../input/focusSteering'
import { useFocusSteering } from '../input/useFocusSteering'
import { PixelBackdrop } from '../kit/PixelBackdrop'
import { useLayout } from '../state/preferences/LayoutProvider'
import { GamesStep } from './GamesStep'
import { InstallStep } from './InstallStep'
import { LibraryStep } from './LibraryStep'
import { StepIndicator } from './StepIndicator'
import { useHistoryLock } from './useHistoryLock'
import { useWelcomeWizard, type WelcomeStep, WelcomeWizardProvider } from './WelcomeWizardProvider'
import './welcome.css'

const STEPS: Record<WelcomeStep, ReactNode> = { 1: <InstallStep />, 2: <GamesStep />, 3: <LibraryStep /> }

/** Takes a new player from nothing to an emulator and a library with games. */
export const WelcomePage = () => (
  <WelcomeWizardProvider>
    <WelcomeWizard />
  </WelcomeWizardProvider>
)

function WelcomeWizard() {
  const { currentStep } = useWelcomeWizard()
  const { setTitleBarMode } = useLayout()
  useFocusSteering()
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
          ref={useStepFocus()}
          className={`flex w-[780px] max-w-full flex-col gap-6 ${currentStep === 1 ? 'my-auto' : 'my-[7vh]'}`}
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

/** The main control of a new step has the focus at once, so that one press goes on. */
function useStepFocus() {
  const { currentStep, stepThreeView, installComplete } = useWelcomeWizard()
  const ref = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these brings other controls.
  useEffect(() => {
    const controlFind = (selector: string) => ref.current?.querySelector<HTMLElement>(`${selector}:not(:disabled)`)
    const control = controlFind('[data-main-action]') ?? controlFind('button')
    control?.focus({ focusVisible: isFocusSteered(), preventScroll: true } as FocusOptions)
  }, [currentStep, stepThreeView, installComplete])
  return ref
}
