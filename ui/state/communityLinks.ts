// Set by the environment variables of the build. The core's settings are in `core/system/buildSettings.ts`.

/** The makers' forum and chat for players. What has no address is not offered. */
export const COMMUNITY_FORUM_URL: string | undefined = import.meta.env.VITE_COMMUNITY_FORUM_URL
export const COMMUNITY_CHAT_INVITE_URL: string | undefined = import.meta.env.VITE_COMMUNITY_CHAT_INVITE_URL
