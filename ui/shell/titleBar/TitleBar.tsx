import { useState } from 'react'
import { useLocation } from 'react-router'
import { buttonFocusKeep } from '../../input/buttonFocusKeep'
import { sessionStartPath, useAuth } from '../../state/account/AuthenticationProvider'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { useThemeSettings } from '../../state/theme/ThemeSettingsProvider'
import { zoomLevelClamp } from '../../state/theme/themeSettings'
import { JobQueueIndicator } from './jobs/JobQueueIndicator'
import { MusicButton } from './MusicButton'
import { DisplayModeMenu } from './menus/DisplayModeMenu'
import { UserMenu } from './menus/UserMenu'
import { useTitleBarMenus } from './menus/useTitleBarMenus'
import { NavigationButtons } from './NavigationButtons'
import { SearchForm } from './SearchForm'
import { Separator } from './Separator'
import { SessionStatus } from './SessionStatus'
import { SidebarToggle } from './SidebarToggle'
import { TooltipLayerContext } from './TitleBarButton'
import { useTitleBarIsShown } from './useTitleBarIsShown'
import { WindowButtons } from './WindowButtons'

/**
 * The top of the frameless window: what moves, resizes and closes it, and the way to everywhere from any screen. It
 * stands once above all screens and is 67 px high on the display, whatever the zoom of the page.
 */
export const TitleBar = () => (useTitleBarIsShown() ? <TitleBarRow /> : null)

function TitleBarRow() {
  const { pathname } = useLocation()
  // A session that is only beginning has neither a name nor a screen to go to.
  const isSignedIn = Boolean(useAuth().token) && !sessionStartPath.test(pathname)
  const isComplete = useLayout().titleBarMode === 'default' && isSignedIn
  const pageScale = zoomLevelClamp(useThemeSettings().themeSettings.zoomLevel) / 100
  const [tooltipLayer, setTooltipLayer] = useState<HTMLElement | null>(null)
  const menuControl = useTitleBarMenus(isSignedIn, isComplete)
  const hasSystemButtons = ipc.platform === 'darwin' && !ipc.hasSystemFrame

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: nothing happens here, the focus only stays where it is.
    <header
      className="own-zoom relative flex h-[67px] shrink-0 select-none items-center border-elevated border-b bg-menus text-primary [&_:is(button,form)]:[app-region:no-drag] [app-region:drag]"
      style={{ zoom: 1 / pageScale }}
      onMouseDown={buttonFocusKeep}
    >
      <TooltipLayerContext value={tooltipLayer}>
        {/* What is open here lies over the toasts, whose layer is 9999. */}
        <div className="@container/bar relative z-50 flex h-full min-w-0 flex-1 items-center has-[[aria-expanded=true]]:z-[10000]">
          {/* Without a frame of its own, the system draws its window buttons there. */}
          {hasSystemButtons && <div className="w-[94px] shrink-0" />}
          <div className="flex shrink-0 items-center gap-3 pr-3 pl-4">
            <img src="/images/vantor-small.png" alt="" draggable={false} className="h-10" />
            {isComplete && <SidebarToggle />}
          </div>
          <div className="@container flex min-w-0 flex-1 items-center gap-1">
            {isComplete && (
              <>
                <NavigationButtons />
                <SearchForm />
              </>
            )}
          </div>
          {isSignedIn && (
            <div className="flex shrink-0 items-center gap-1 px-3">
              {isComplete && (
                <>
                  <SessionStatus />
                  <MusicButton pageScale={pageScale} />
                  <DisplayModeMenu control={menuControl('displayMode')} pageScale={pageScale} />
                </>
              )}
              <JobQueueIndicator />
              <Separator />
              <UserMenu control={menuControl('user')} />
            </div>
          )}
        </div>
        <WindowButtons />
      </TooltipLayerContext>
      <div ref={setTooltipLayer} className="relative z-50" />
    </header>
  )
}
