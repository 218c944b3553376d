/** The host whose pages players import. The program knows it by the same setting. */
export const RA_HOST = process.env.VANTOR_RETRO_ACHIEVEMENTS_HOST || 'retroachievements.org'

export const HUB_PAGE_ID = 'playjam-hub'

/** The numbers in the addresses of the event pages. The last page is too long to be imported. */
export const EVENT_PAGES = [1001, 1002, 1003] as const
export const LONG_EVENT_PAGE = 1003
