import { ArrowLeft, ArrowRight, House } from 'lucide-react'
import { useLocation, useNavigate } from 'react-router'
import { DASHBOARD, useBackGo } from '../../state/navigation/useBackGo'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { TitleBarButton } from './TitleBarButton'

export function NavigationButtons() {
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const { forward } = useHistoryNavigate()
  const backGo = useBackGo()
  const homeOpen = () => navigate(DASHBOARD, { replace: true })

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
