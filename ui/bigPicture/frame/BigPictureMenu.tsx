/*
 * Offers the main screens of the TV mode and the way out of it in a modal list. The current
 * address marks the active entry, and a choice closes the menu before it navigates. The open state
 * and the address to return to come from `useBigPictureStore`.
 */
import { LogOut } from 'lucide-react'
import { useLocation } from 'react-router'
import { OptionPickerModal } from '../../bigPictureKit/OptionPickerModal'
import {
  BIG_PICTURE_CHALLENGES_ROUTE,
  BIG_PICTURE_DASHBOARD_ROUTE,
  BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE,
  BIG_PICTURE_MUSIC_ROUTE,
  BIG_PICTURE_PLAYJAM_ROUTE,
  BIG_PICTURE_REWARDS_ROUTE,
  pathTrimmed,
} from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { useBigPictureMode } from '../../state/bigPicture/useBigPictureMode'
import { useReturnNavigate } from '../../state/bigPicture/useReturnNavigate'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'

const BIG_PICTURE_MENU_ENTRIES = [
  { id: 'dashboard', label: 'Dashboard', href: BIG_PICTURE_DASHBOARD_ROUTE },
  { id: 'challenges', label: 'Challenges', href: BIG_PICTURE_CHALLENGES_ROUTE },
  { id: 'achievements', label: 'Achievements', href: BIG_PICTURE_PLAYJAM_ROUTE },
  { id: 'rewards', label: 'Rewards', href: BIG_PICTURE_REWARDS_ROUTE },
  { id: 'music', label: 'Music', href: BIG_PICTURE_MUSIC_ROUTE },
  { id: 'collections', label: 'Collections', href: BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE },
]
/**
 * Must differ from the ids above, since `choose` tests for it first.
 */
const EXIT = 'exit'

/**
 * `/bigPicture` counts without a `code`, or with one if `view=dashboard` stands beside it;
 * `?code=NES` alone does not.
 */
export function isBigPictureDashboardLocation(path: string, query: URLSearchParams): boolean {
  return pathTrimmed(path) === '/bigPicture' && (!query.get('code') || query.get('view') === 'dashboard')
}

export function BigPictureMenu() {
  const { pathname, search } = useLocation()
  const returnNavigate = useReturnNavigate()
  const { exitBigPictureMode } = useBigPictureMode()
  const close = useBigPictureStore((state) => state.closeBigPictureMenu)
  const returnHref = useBigPictureStore((state) => state.menuReturnHref) ?? `${pathname}${search}`

  // A prefix match keeps an entry active on the pages below its address. The dashboard needs its
  // own test, because the paths of the other screens also begin with `/bigPicture`.
  const entries = BIG_PICTURE_MENU_ENTRIES.map((entry) => ({
    ...entry,
    isActive:
      entry.id === 'dashboard'
        ? isBigPictureDashboardLocation(pathname, new URLSearchParams(search))
        : pathname.startsWith(entry.href),
  }))
  // Choosing the active entry just closes the menu and leaves the anchor game and the history as
  // they are.
  const choose = (id: string) => {
    if (id === EXIT) return void exitBigPictureMode()
    close()
    const entry = entries.find((entry) => entry.id === id)
    if (!entry || entry.isActive) return
    // `returnHref` names the card to return to. With an anchor game, the dashboard would select that one's card.
    useNavHistoryStore.getState().setAnchorGameId(null)
    returnNavigate(entry.href, returnHref)
  }
  return (
    <OptionPickerModal
      title="Menu"
      options={[...entries, { id: EXIT, label: 'Exit Big Picture', icon: <LogOut size={22} aria-hidden /> }]}
      closeAction="menu"
      onSelect={choose}
      onClose={close}
    />
  )
}
