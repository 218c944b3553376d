import { GamepadProvider } from '../../input/GamepadProvider'
import { useFocusSteering } from '../../input/useFocusSteering'
import { ErrorBoundary, type ErrorScreenProps } from '../../kit/ErrorBoundary'
import { WindowButtons } from '../titleBar/WindowButtons'
import { ErrorNotice } from './ErrorNotice'

/**
 * Takes the place of the whole UI when its root fails. It needs no theme, kit or provider, as they may be what failed.
 */
export function GlobalErrorPage({ reset }: ErrorScreenProps) {
  return (
    <div style={{ position: 'fixed', inset: 0, background: '#1a1a2e', color: '#e0e0e0', fontFamily: 'sans-serif' }}>
      <ErrorNotice
        text="An unexpected error occurred. You can try reloading the app or resetting the current view."
        height="100vh"
        reset={reset}
      />
      <ErrorBoundary fallback={() => null}>
        <GamepadProvider platform={ipc.platform}>
          <FocusSteering />
        </GamepadProvider>
      </ErrorBoundary>
      <ErrorBoundary fallback={() => null}>
        <div style={{ position: 'absolute', top: 0, right: 0, height: 48 }}>
          <WindowButtons />
        </div>
      </ErrorBoundary>
    </div>
  )
}

function FocusSteering() {
  useFocusSteering()
  return null
}
