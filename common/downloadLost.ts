/**
 * Why a download has failed that may well succeed later. Errors reach the UI as their texts alone: whoever makes one takes
 * the words from here, so that `isDownloadLost` knows them there.
 */
export const DOWNLOAD_LOST = {
  BROKEN_OFF: 'The download broke off. Check your connection, and try again.',
  STOPPED: 'The download has stopped. Check your connection, and try again.',
  SERVER_AWAY: 'The server of the file cannot be reached. Check your connection, and try again.',
  SERVER_BROKEN: 'The server cannot send the file now. Try again later.',
  PAGE_RECEIVED: 'A web page came in place of the file. Does your network want you to sign in?',
} as const

export const isDownloadLost = (text: string): boolean =>
  Object.values(DOWNLOAD_LOST).some((lost) => text.includes(lost))
