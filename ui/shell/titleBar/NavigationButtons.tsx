/*
 * Draws Back, Forward and Home in the title bar and hands the same three handlers to the
 * navigation keys, so a click and its key do the same.
 */
import { ArrowLeft, ArrowRight, House } from 'lucide-react'
import { useLocation, useNavigate } from 'react-router'
import { screenLeave } from '../../state/navigation/screenPlaces'
import { DASHBOARD, useBackGo } from '../../state/navigation/useBackGo'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { TitleBarButton } from './TitleBarButton'
import { useNavigationKeys } from './useNavigationKeys'

export function NavigationButtons() {
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  const { forward } = useHistoryNavigate()
  const backGo = useBackGo()
  const homeOpen = () => {
    screenLeave(`${pathname}${search}`, DASHBOARD)
    // Takes the place of the current entry in the router's history instead of adding one after it.
    navigate(DASHBOARD, { replace: true })
  }

  const forwardGo = () => {
    // The app's own forward step comes first. If it answers with a falsy value, the router's
    // history goes one entry ahead instead.
    if (!forward()) navigate(1)
  }

  useNavigationKeys({ ArrowLeft: backGo, ArrowRight: forwardGo, Home: homeOpen })

  // The title bar undoes the zoom of the page, so "Forward" goes by the room that is left in the bar.
  return (
    <>
      <TitleBarButton icon={ArrowLeft} label="Back" onClick={backGo} />
      <TitleBarButton icon={ArrowRight} label="Forward" onClick={forwardGo} className="@max-[280px]:hidden" />
      <TitleBarButton
        icon={House}
        label="Home"
        onClick={homeOpen}
        isHighlighted={pathname === DASHBOARD || `${pathname}/` === DASHBOARD}
      />
    </>
  )
}
