// What a build decides for the UI. The core has settings of its own.

/** The makers' forum and chat for players. What has no address is not offered. */
export const COMMUNITY_FORUM_URL: string | undefined = import.meta.env.VITE_COMMUNITY_FORUM_URL
export const COMMUNITY_CHAT_INVITE_URL: string | undefined = import.meta.env.VITE_COMMUNITY_CHAT_INVITE_URL
