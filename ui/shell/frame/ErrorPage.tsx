import { useFocusSteering } from '../../input/useFocusSteering'
import type { ErrorScreenProps } from '../../kit/ErrorBoundary'
import { ErrorNotice } from './ErrorNotice'

/** Stands in the place of a screen that could not be drawn, with the layout that would steer the focus on it. */
export function ErrorPage({ reset }: ErrorScreenProps) {
  useFocusSteering()
  return (
    <ErrorNotice
      text="An error occurred while loading this page. You can try again, go to the home page, or reload the app."
      height="calc(100vh - 3rem)"
      reset={reset}
    />
  )
}
