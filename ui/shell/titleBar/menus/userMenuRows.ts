/*
 * Lists the rows of the user menu as plain data, without any behaviour: `UserMenu` turns them into
 * entries, in the order given here. Pages carry a route within the program, community rows an
 * address that may be undefined.
 */
import {
  CircleUserRound,
  FileText,
  FolderOpen,
  Gamepad2,
  type LucideIcon,
  MessageCircle,
  MessagesSquare,
  MonitorCog,
  Settings,
  Trophy,
  UserRoundCog,
} from 'lucide-react'
import { COMMUNITY_CHAT_INVITE_URL, COMMUNITY_FORUM_URL } from '../../../state/communityLinks'

/**
 * Shared by the Account row and by Profile, which leads here as long as no player id is known.
 */
const ACCOUNT_PAGE = '/settings/account/'

interface PageRow {
  text: string
  icon: LucideIcon
  href: string
  /** Where the page is another one for each player. */
  hrefOf?: (userId: string | null) => string
}

export const userMenuPages: PageRow[] = [
  {
    text: 'Profile',
    icon: CircleUserRound,
    href: '/library/users/',
    // Encoding keeps an id with a space or "&" in one piece: "player 1" gives
    // `/library/users/?id=player%201`.
    hrefOf: (userId) => (userId === null ? ACCOUNT_PAGE : `/library/users/?id=${encodeURIComponent(userId)}`),
  },
  { text: 'Account', icon: UserRoundCog, href: ACCOUNT_PAGE },
  { text: 'Emulators', icon: MonitorCog, href: '/settings/emulators/' },
  { text: 'Folders', icon: FolderOpen, href: '/settings/folders/' },
  { text: 'Files', icon: FileText, href: '/settings/userFiles/' },
  { text: 'Games', icon: Gamepad2, href: '/settings/userGames/' },
  { text: 'Achievements', icon: Trophy, href: '/settings/achievements/' },
  { text: 'Settings', icon: Settings, href: '/settings/systems/' },
]

interface CommunityRow {
  text: string
  icon: LucideIcon
  /**
   * When undefined, `UserMenu` drops the row.
   */
  url: string | undefined
}

/** Opened in the system's browser. Those that the build names no address for are not offered. */
export const userMenuCommunity: CommunityRow[] = [
  { text: 'Forums', icon: MessagesSquare, url: COMMUNITY_FORUM_URL },
  { text: 'Discord', icon: MessageCircle, url: COMMUNITY_CHAT_INVITE_URL },
]
