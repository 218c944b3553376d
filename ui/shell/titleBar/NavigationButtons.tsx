import { ArrowLeft, ArrowRight, House } from 'lucide-react'
import { useLocation, useNavigate } from 'react-router'
import { useHistoryNavigate } from '../stores/useHistoryNavigate'
import { TitleBarButton } from './TitleBarButton'

const DASHBOARD = '/library/dashboard/'

// A signed-in player has nothing to do there, and "/auth/" shows nothing at all.
const SIGNED_OUT_PAGES = /^\/(auth|login|signup|forgot-password)(\/|$)/

/** Whether the window's own page history leads back to a screen. */
function pageBeforeIsScreen(): boolean {
  const { navigation } = window
  const url = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - 1]?.url
  return Boolean(url && !SIGNED_OUT_PAGES.test(new URL(url).pathname))
}

export function NavigationButtons() {
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const { back, forward } = useHistoryNavigate()
  const homeOpen = () => navigate(DASHBOARD, { replace: true })

  const backGo = () => {
    if (back()) return
    if (pageBeforeIsScreen()) navigate(-1)
    else homeOpen()
  }
  const forwardGo = () => {
    if (!forward()) navigate(1)
  }

  return (
    <>
      <TitleBarButton icon={ArrowLeft} label="Back" onClick={backGo} />
      <TitleBarButton icon={ArrowRight} label="Forward" onClick={forwardGo} className="max-lg:hidden" />
      <TitleBarButton
        icon={House}
        label="Home"
        onClick={homeOpen}
        isHighlighted={pathname === DASHBOARD || `${pathname}/` === DASHBOARD}
      />
    </>
  )
}
