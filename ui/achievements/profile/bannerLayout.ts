// How the tiles of the profile banner are arranged on this device, for every profile that is shown on it.

const STORAGE_KEY = 'vantor.profile.banner.v3'

export const bannerBlocks = {
  title: { label: 'Rank title', isWide: true },
  prog: { label: 'Level progress', isWide: true },
  unlocks: { label: 'Vantor unlocks', isWide: false },
  games: { label: 'Games played', isWide: false },
  favs: { label: 'Favorites', isWide: false },
  xp: { label: 'Recent XP', isWide: false },
} as const

export type BannerBlockKey = keyof typeof bannerBlocks

export interface ProfileBannerLayout {
  order: BannerBlockKey[]
  hidden: BannerBlockKey[]
  /** The identity stands at the right, and the tiles run from right to left. */
  swap: boolean
  anchorTop: boolean
}

export const PROFILE_BANNER_LAYOUT_DEFAULT: ProfileBannerLayout = {
  order: ['title', 'prog', 'unlocks', 'games', 'favs'],
  hidden: ['xp'],
  swap: false,
  anchorTop: true,
}

const isBlockKey = (value: unknown): value is BannerBlockKey =>
  typeof value === 'string' && Object.hasOwn(bannerBlocks, value)

/** Each block stands exactly once, whatever was stored. */
export function profileBannerLayoutNormalize(value: unknown): ProfileBannerLayout {
  const stored = (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>
  const taken = new Set<BannerBlockKey>()
  const keysTake = (list: unknown) =>
    (Array.isArray(list) ? list : []).filter((key): key is BannerBlockKey => {
      if (!isBlockKey(key) || taken.has(key)) return false
      taken.add(key)
      return true
    })
  const order = keysTake(stored.order)
  const hidden = keysTake(stored.hidden)
  const missing = (Object.keys(bannerBlocks) as BannerBlockKey[]).filter((key) => !taken.has(key))
  const isHidden = (key: BannerBlockKey) => PROFILE_BANNER_LAYOUT_DEFAULT.hidden.includes(key)
  return {
    order: [...order, ...missing.filter((key) => !isHidden(key))],
    hidden: [...hidden, ...missing.filter(isHidden)],
    swap: stored.swap === true,
    anchorTop: stored.anchorTop !== false,
  }
}

export function profileBannerLayoutLoad(): ProfileBannerLayout {
  try {
    return profileBannerLayoutNormalize(JSON.parse(localStorage.getItem(STORAGE_KEY) ?? 'null'))
  } catch {
    // Damaged text, or a browser without storage.
    return PROFILE_BANNER_LAYOUT_DEFAULT
  }
}

export const profileBannerLayoutSave = (layout: ProfileBannerLayout): void =>
  localStorage.setItem(STORAGE_KEY, JSON.stringify(layout))

/** The dragged block takes the place of the one that it is dropped on. */
export function blockMove(
  layout: ProfileBannerLayout,
  dragged: BannerBlockKey,
  target: BannerBlockKey,
): ProfileBannerLayout {
  const index = layout.order.indexOf(target)
  if (dragged === target || index < 0 || !layout.order.includes(dragged)) return layout
  return { ...layout, order: layout.order.filter((key) => key !== dragged).toSpliced(index, 0, dragged) }
}

export const blockHide = (layout: ProfileBannerLayout, key: BannerBlockKey): ProfileBannerLayout => ({
  ...layout,
  order: layout.order.filter((shown) => shown !== key),
  hidden: [...layout.hidden.filter((hidden) => hidden !== key), key],
})

export const blockRestore = (layout: ProfileBannerLayout, key: BannerBlockKey): ProfileBannerLayout => ({
  ...layout,
  order: [...layout.order.filter((shown) => shown !== key), key],
  hidden: layout.hidden.filter((hidden) => hidden !== key),
})
