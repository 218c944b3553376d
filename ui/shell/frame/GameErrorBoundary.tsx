import type { ReactNode } from 'react'
import { useLocation } from 'react-router'
import { ErrorBoundary, type ErrorScreenProps } from './ErrorBoundary'
import { ErrorNotice } from './ErrorNotice'

/** A game whose page cannot be drawn leaves the library around it in place. */
export function GameErrorBoundary({ children }: { children: ReactNode }) {
  return (
    <ErrorBoundary resetKey={useLocation().search} fallback={GameErrorPage}>
      {children}
    </ErrorBoundary>
  )
}

const GameErrorPage = ({ reset }: ErrorScreenProps) => (
  <ErrorNotice
    text="An error occurred while loading this game. You can try again, go to the home page, or reload the app."
    height="100%"
    reset={reset}
  />
)
