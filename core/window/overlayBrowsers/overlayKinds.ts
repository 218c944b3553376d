import type { ChannelEvents } from '../../../common/channel/events'
import type { ChannelRequests } from '../../../common/channel/requests'
import type { RequestRule } from '../../../desktop/Desktop'
import { siteStandInRule } from './siteStandInRule'
import { importUrlCheck, webUrlCheck } from './urlChecks'

export interface OverlayKind {
  channel: keyof ChannelRequests
  navigationEvent: keyof ChannelEvents
  /** Name of a storage partition with its own cookies; null for the default one. */
  partition: string | null
  /** Maximum length of a page copy's `html`. */
  htmlLengthMax: number
  closedText: string
  /** Returns the address to load, or throws with the reason why it is refused. */
  urlCheck(text: string): string
  /** A copy is taken only of pages whose address passes the check. */
  isCopyChecked: boolean
  /** Answers the pages' requests in a site's place. */
  requestRule: RequestRule | null
  /** The navigation state carries the page's address. */
  isAddressReported: boolean
}

export function overlayKindsOf(retroAchievementsHost: string, retroAchievementsUrl: string): OverlayKind[] {
  return [
    {
      channel: 'embedded-web-browser',
      navigationEvent: 'embedded-web-browser-nav',
      partition: null,
      htmlLengthMax: 1_000_000,
      closedText: 'Embedded browser is not open',
      urlCheck: webUrlCheck,
      requestRule: null,
      isCopyChecked: false,
      isAddressReported: false,
    },
    {
      channel: 'embedded-ra-import-browser',
      navigationEvent: 'embedded-ra-import-browser-nav',
      partition: 'persist:ra-import-browser',
      htmlLengthMax: 5_000_000,
      closedText: 'RetroAchievements import browser is not open',
      urlCheck: (text) => importUrlCheck(text, retroAchievementsHost),
      requestRule: siteStandInRule(retroAchievementsHost, retroAchievementsUrl),
      isCopyChecked: true,
      isAddressReported: true,
    },
  ]
}
