/*
 * Draws the player's button in the title bar and builds the groups of entries behind it: pages,
 * community links and the sign-out. The button shows name, picture and points and does no more
 * than toggle the shared `control`; `DropDownMenu` receives the entries. Choosing one runs its
 * `onChoose`, which goes to a screen, has `ipc` open an address, or signs out. Sign-out keeps an
 * order: the stored token goes first, then the session in memory, then the screen changes.
 */
import { ChevronDown, LogOut } from 'lucide-react'
import { useNavigate } from 'react-router'
import { StorageKey } from '../../../../common/enumerations'
import { toastError } from '../../../kit/AppToasts'
import { FallbackPicture } from '../../../kit/covers/FallbackPicture'
import { formatNumber } from '../../../kit/format/formatters'
import { useAuth } from '../../../state/account/AuthenticationProvider'
import { useRaTotalPoints } from '../../../state/achievements/RaUserStore'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'
import { useHistoryNavigate } from '../../../state/navigation/useHistoryNavigate'
import { DropDownMenu, type MenuEntry } from './DropDownMenu'
import { userMenuCommunity, userMenuPages } from './userMenuRows'
import type { MenuControl } from './useTitleBarMenus'

/**
 * Takes the text first and the error later, so that a call with the text can be handed straight to
 * `catch`. The player sees nothing of such a failure; it goes to the console.
 */
const failureLog = (text: string) => (error: unknown) => console.error(`[UserMenu] ${text}:`, error)

export function UserMenu({ control }: { control: MenuControl }) {
  const { userName, userThumb } = useAuth()
  const points = useRaTotalPoints()
  return (
    <DropDownMenu control={control} label="User menu" groups={useUserMenuGroups()} className="w-48">
      <button
        type="button"
        tabIndex={-1}
        aria-haspopup="menu"
        aria-expanded={control.isOpen}
        className={`flex h-11 items-center gap-2.5 rounded-lg px-2 transition-colors hover:bg-elevated ${control.isOpen ? 'bg-elevated' : ''}`}
        onClick={control.toggle}
      >
        <Avatar name={userName} thumb={userThumb} />
        <span className="@max-[800px]/bar:sr-only flex max-w-32 flex-col text-left">
          <span className="truncate font-semibold text-bright text-compact">{userName || '—'}</span>
          <span className="text-micro text-steel tabular-nums">{points === null ? '—' : formatNumber(points)} PTS</span>
        </span>
        <ChevronDown
          size={16}
          aria-hidden
          className={`text-steel transition-transform ${control.isOpen ? 'rotate-180' : ''}`}
        />
      </button>
    </DropDownMenu>
  )
}

/**
 * A hook, so `UserMenu` has to call it on every render. Without any community address the middle
 * group is an empty array, not a missing one.
 */
function useUserMenuGroups(): MenuEntry[][] {
  const { userId, tokenRemove } = useAuth()
  const { navigate } = useHistoryNavigate()
  const navigateTo = useNavigate()

  const signOut = async () => {
    try {
      // With the token still stored, the next start would sign the player in again.
      await ipc.apiLocalStorage.remove(StorageKey.TOKEN)
    } catch (error) {
      // Returning here leaves the session in memory and the screen untouched, which keeps the
      // message true: the player is still signed in and can try again.
      console.error('[UserMenu] The stored session could not be removed:', error)
      toastError(`Sign-out failed, you are still signed in: ${ipcErrorMessage(error)}`)
      return
    }
    // Ends just the session held by the UI. Removing the stored token above and changing the
    // screen below are left to this method.
    await tokenRemove()
    navigateTo('/signup')
  }

  return [
    userMenuPages.map(({ text, icon, href, hrefOf }) => ({
      text,
      icon,
      // A row with `hrefOf` gets its address from the player's id at the time of the click's
      // render; the others fall back to `href`.
      onChoose: () => navigate(hrefOf?.(userId) ?? href),
    })),
    userMenuCommunity.flatMap(({ text, icon, url }) =>
      url
        ? { text, icon, onChoose: () => void ipc.externalLinkOpen(url).catch(failureLog('The page did not open')) }
        : [],
    ),
    [{ text: 'Sign out', icon: LogOut, onChoose: () => void signOut() }],
  ]
}

/** The player's picture, or the first letter of his name. */
const Avatar = ({ name, thumb }: { name: string | null; thumb: string | null }) => (
  <FallbackPicture url={thumb} className="size-9 rounded-full object-cover">
    <span
      aria-hidden
      className="theme-gradient-veiled flex size-9 items-center justify-center rounded-full font-bold text-base uppercase"
    >
      {[...(name ?? '')][0] ?? '·'}
    </span>
  </FallbackPicture>
)
