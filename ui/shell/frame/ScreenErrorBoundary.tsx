import type { ReactNode } from 'react'
import { Outlet, useLocation } from 'react-router'
import { ErrorBoundary } from '../../kit/ErrorBoundary'
import { ErrorNotice } from './ErrorNotice'

interface ScreenErrorBoundaryProps {
  /** What the player was about to see. */
  subject?: 'page' | 'game'
  children?: ReactNode
}

/** For a route: a screen that cannot be drawn leaves the layout around it in place, with the ways to all others. */
export function ScreenErrorBoundary({ subject = 'page', children = <Outlet /> }: ScreenErrorBoundaryProps) {
  const { pathname, search } = useLocation()
  return (
    <ErrorBoundary
      resetKey={`${pathname}${search}`}
      fallback={({ reset }) => (
        <ErrorNotice
          text={`An error occurred while loading this ${subject}. You can try again, go to the home page, or reload the app.`}
          height="100%"
          reset={reset}
        />
      )}
    >
      {children}
    </ErrorBoundary>
  )
}
