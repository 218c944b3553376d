import type { OverlayBrowser } from '../../../common/channel/requests'
import type { Desktop, DesktopWindow } from '../../../desktop/Desktop'
import type { RequestChannel } from '../../channel/RequestChannel'
import { OverlayBrowserSlot } from './OverlayBrowserSlot'
import { type OverlayKind, overlayKindsOf } from './overlayKinds'

interface OverlayParts {
  desktop: Pick<Desktop, 'viewCreate'>
  window: DesktopWindow
  channel: Pick<RequestChannel, 'requestHandle'>
  retroAchievementsHost: string
  /** Where the site answers, which is the local service while developing. */
  retroAchievementsUrl: string
}

const OPERATIONS: readonly (keyof OverlayBrowser)[] = [
  'open',
  'close',
  'setBounds',
  'loadUrl',
  'goBack',
  'goForward',
  'reload',
  'navigationState',
  'extract',
]

/** The web pages that can lie over the main window, each answered on a channel of its own. */
export function overlayBrowsersInstall({ retroAchievementsHost, retroAchievementsUrl, ...parts }: OverlayParts) {
  for (const kind of overlayKindsOf(retroAchievementsHost, retroAchievementsUrl)) overlayBrowserInstall(kind, parts)
}

function overlayBrowserInstall(
  kind: OverlayKind,
  { desktop, window, channel }: Pick<OverlayParts, 'desktop' | 'window' | 'channel'>,
) {
  const slot = new OverlayBrowserSlot(kind, desktop, window)
  channel.requestHandle(kind.channel, async (name: unknown, argument: unknown) => {
    const operation = OPERATIONS.find((known) => known === name)
    if (!operation) throw new Error(`Unknown ${kind.channel} method: ${name}`)
    return (slot[operation] as (argument: unknown) => Promise<unknown>)(argument)
  })
}
