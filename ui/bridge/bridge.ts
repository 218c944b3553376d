// Runs in every page of the window before the page's own scripts, and publishes `ipc`, the page's only access to the
// core.
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { IpcFlags } from '../../common/channel/Ipc'
import { ipcCreate } from '../../common/channel/ipcCreate'
import { navigationGuard } from './navigationGuard'
import { bindingTake, PageTransport } from './PageTransport'
import { settingTake } from './settingTake'
import { shortcutsGuard } from './shortcutsGuard'
import { titleBarInstall } from './titleBar'
import { viewLayerInstall } from './viewLayer'
import { windowEdgesInstall } from './windowEdges'

const flags = settingTake<IpcFlags>('vantorFlags')
const setting = settingTake<{ hasDeveloperTools: boolean }>('desktopSetting')
const binding = bindingTake()

// Frames inside the page, and pages of other origins, get nothing.
if (binding && window === window.top && location.origin === PAGE_ORIGIN) {
  const transport = new PageTransport(binding)
  Object.defineProperty(window, 'ipc', { value: frozen(ipcCreate(transport, flags as IpcFlags)), enumerable: true })
  navigationGuard()
  shortcutsGuard(setting?.hasDeveloperTools ?? false)
  titleBarInstall(transport)
  windowEdgesInstall(transport)
  viewLayerInstall(transport)
}

function frozen<Value extends object>(value: Value): Value {
  for (const member of Object.values(value)) if (typeof member === 'object' && member !== null) frozen(member)
  return Object.freeze(value)
}
