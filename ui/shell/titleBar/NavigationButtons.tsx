import { ArrowLeft, ArrowRight, House } from 'lucide-react'
import { useLocation, useNavigate } from 'react-router'
import { useHistoryNavigate } from '../stores/useHistoryNavigate'
import { TitleBarButton } from './TitleBarButton'

const DASHBOARD = '/library/dashboard/'

export function NavigationButtons() {
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const { back, forward } = useHistoryNavigate()
  const homeOpen = () => navigate(DASHBOARD, { replace: true })

  const backGo = () => {
    if (back()) return
    if (window.navigation?.canGoBack) navigate(-1)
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
