// Runs in every page of the window before the page's own scripts, and publishes `ipc`, the page's only access to the
// core.
import { type BridgeSetting, PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { CoreFlags } from '../../common/channel/Ipc'
import { ipcCreate } from '../../common/channel/ipcCreate'
import { navigationGuard } from './navigationGuard'
import { bindingTake, PageTransport } from './PageTransport'
import { settingTake } from './settingTake'
import { shortcutsGuard } from './shortcutsGuard'
import { titleBarInstall } from './titleBar'
import { viewLayerInstall } from './viewLayer'
import { windowEdgesInstall } from './windowEdges'

const flags = settingTake<CoreFlags>('vantorFlags')
const setting = settingTake<BridgeSetting>('desktopSetting')
const binding = bindingTake()

// Frames inside the page, and pages of other origins, get nothing.
if (binding && flags && setting && window === window.top && location.origin === PAGE_ORIGIN) {
  const transport = new PageTransport(binding)
  const ipc = ipcCreate(transport, { ...flags, hasSystemFrame: setting.hasSystemFrame })
  Object.defineProperty(window, 'ipc', { value: frozen(ipc), enumerable: true })
  navigationGuard()
  shortcutsGuard(setting.hasDeveloperTools)
  titleBarInstall(transport)
  windowEdgesInstall(transport)
  viewLayerInstall(transport)
}

function frozen<Value extends object>(value: Value): Value {
  for (const member of Object.values(value)) if (typeof member === 'object' && member !== null) frozen(member)
  return Object.freeze(value)
}
