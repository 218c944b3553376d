// Pages below these paths have no entry of their own, and mark this one as active.
const LINKS_WITH_PAGES_BELOW = ['/settings/folders/auto-import/', '/settings/cloud-saves/', '/settings/cloud-assets/']

export function isSettingsNavEntryActive(path: string, link: string): boolean {
  return LINKS_WITH_PAGES_BELOW.includes(link) ? path.startsWith(link.slice(0, -1)) : path === link
}
