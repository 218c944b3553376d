/*
 * Offers full screen and big picture in a drop-down menu of the title bar. Whether the menu is
 * open is decided by the control passed in, which the button toggles and reflects. Full screen is
 * read from the app settings but changed through ipc.windowControls, so text, icon and accent
 * colour follow the setting and not the click.
 */
import { Maximize, Minimize, Monitor, Tv } from 'lucide-react'
import { Tooltip } from '../../../kit/Tooltip'
import { useBigPictureMode } from '../../../state/bigPicture/useBigPictureMode'
import { useAppSettings } from '../../../state/preferences/AppSettingsProvider'
import { TITLE_BAR_BUTTON } from '../TitleBarButton'
import { DropDownMenu, type MenuEntry } from './DropDownMenu'
import type { MenuControl } from './useTitleBarMenus'

interface DisplayModeMenuProps {
  control: MenuControl
  /** The zoom of the page, which this menu and its tooltip share. */
  pageScale: number
}

export function DisplayModeMenu({ control, pageScale }: DisplayModeMenuProps) {
  const { appIsFullScreen } = useAppSettings()
  const { enterBigPictureMode } = useBigPictureMode()
  // Built at each render, so the first entry turns from Full screen app into Exit full screen app
  // with the setting. Both texts call the same toggle.
  const modes: MenuEntry[] = [
    {
      text: appIsFullScreen ? 'Exit full screen app' : 'Full screen app',
      icon: appIsFullScreen ? Minimize : Maximize,
      // The menu does not wait for this call, so a failure has to be caught here, or it would end
      // as an unhandled rejection.
      onChoose: () => {
        ipc.windowControls
          .toggleFullScreen()
          .catch((error) => console.error('[DisplayModeMenu] Full screen could not be changed:', error))
      },
    },
    { text: 'Big picture', icon: Tv, onChoose: () => void enterBigPictureMode() },
  ]
  return (
    <DropDownMenu
      control={control}
      label="Display mode"
      groups={[modes]}
      className="w-max min-w-[264px]"
      zoom={pageScale}
    >
      <Tooltip label="Display mode" inline inlineScale={pageScale} referenceClassName="inline-flex">
        <button
          type="button"
          tabIndex={-1}
          aria-label="Display mode menu"
          aria-haspopup="menu"
          aria-expanded={control.isOpen}
          className={`${TITLE_BAR_BUTTON} ${control.isOpen ? 'bg-elevated' : ''} ${appIsFullScreen ? 'text-accent hover:text-accent' : ''}`}
          onClick={control.toggle}
        >
          <Monitor size={20} strokeWidth={1.75} aria-hidden />
        </button>
      </Tooltip>
    </DropDownMenu>
  )
}
