import './state/log/errorsLog'
import './styles/main.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { BrowserRouter } from 'react-router'
import { brokenPicturesHide } from './kit/covers/brokenPicturesHide'
import { ErrorBoundary } from './kit/ErrorBoundary'
import { softwareGraphicsMark } from './kit/softwareGraphics'
import { routes } from './routes'
import { GlobalErrorPage } from './shell/frame/GlobalErrorPage'
import { RootLayout } from './shell/frame/RootLayout'

requestIdleCallback(softwareGraphicsMark)
brokenPicturesHide()

createRoot(document.getElementById('root')!, {
  onCaughtError: (error, { componentStack }) =>
    console.error('[ErrorBoundary] A screen could not be drawn:', error, componentStack),
}).render(
  <StrictMode>
    <ErrorBoundary fallback={GlobalErrorPage}>
      <BrowserRouter>
        <RootLayout routes={routes} />
      </BrowserRouter>
    </ErrorBoundary>
  </StrictMode>,
)
