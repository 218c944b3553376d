/** The host whose pages players import. The program knows it by the same setting. */
export const RA_HOST = process.env.VANTOR_RETRO_ACHIEVEMENTS_HOST || 'retroachievements.org'

export const HUB_PAGE_ID = 'playjam-hub'
