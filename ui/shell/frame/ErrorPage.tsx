import { useFocusSteering } from '../../input/useFocusSteering'
import type { ErrorScreenProps } from '../../kit/ErrorBoundary'
import { ErrorNotice } from './ErrorNotice'

/** Takes the place of a screen that could not be drawn, and of its layout, which would move the focus by gamepad. */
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
