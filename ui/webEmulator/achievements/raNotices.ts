/*
 * Decides which notices about the achievement mode a running game gets, and when. The caller
 * passes events on, and the closure remembers what has been told, the picture and two timers. An
 * answer that supports the game leads to the Active notice, at once if a picture was fetched,
 * otherwise after a short wait that a picture can cut short. A sign-in that no session answer
 * follows leads to the Not Active notice. `gameGet` is asked when a notice is shown, so a title or
 * icon that came in meanwhile is used.
 */
import type { RaMedia, RaSessionStart } from '../session/RaRequestObserver'
import { raSessionStatusGet, raSessionStatusSet } from './RaSessionStatusStore'
import { type RaToastContent, raToastShow } from './raToastShow'

/** What is known of the running game. It may change while the notices are due. */
export interface RaNoticeGame {
  gameId: string
  /** 0 until it is known. */
  raGameId: number
  title: string
  iconUrl?: string
  /** The game runs in hardcore mode, and is on screen. */
  isHardcore: boolean
}

/** A picture often follows the start of a session, and then the notice comes with it. */
const PICTURE_WAIT_MS = 1200
/**
 * Counted from the latest sign-in. A session answer within this time cancels the Not Active
 * notice.
 */
const SESSION_WAIT_MS = 6000

const ACTIVE_MS = 4500
const UNAVAILABLE_MS = 5500
const NOT_ACTIVE_MS = 6000

/**
 * The order of the spread matters: `content` may override `hardcore`, but not `points`, where 0
 * marks a notice about the mode.
 */
const noticeShow = (
  content: Omit<RaToastContent, 'points' | 'hardcore'> & { hardcore?: boolean },
  id: string,
  durationMs: number,
) => raToastShow({ hardcore: false, ...content, points: 0 }, { id, durationMs })

/** Tells the player, once for each game, whether and how it is played for achievements. */
export function raNoticesCreate(gameGet: () => RaNoticeGame) {
  // Set by a session answer even if the game is unsupported, and not reset afterwards.
  let isSessionSeen = false
  // `hasPicture` is false if the notice had to appear without one. A later picture then shows it
  // again under the same id, which replaces the card.
  let activeNotice: { raGameId: number; hasPicture: boolean } | null = null
  let isHardcoreTold = false
  let imageUrl: string | undefined
  // Kept besides the status store, because a later "supported" overwrites the store while a game
  // in this set stays ruled out.
  const unavailable = new Set<number>()
  let activeTimer: ReturnType<typeof setTimeout> | undefined
  let sessionTimer: ReturnType<typeof setTimeout> | undefined

  const isRuledOut = (raGameId: number) =>
    raGameId <= 0 || unavailable.has(raGameId) || raSessionStatusGet(raGameId) === 'unsupported'

  const pictureGet = () => imageUrl ?? gameGet().iconUrl

  const activeShow = (raGameId: number) => {
    activeNotice = { raGameId, hasPicture: pictureGet() !== undefined }
    const content = {
      bannerLabel: 'RetroAchievements Active',
      title: 'Achievements mode is on',
      description: gameGet().title,
    }
    noticeShow({ ...content, imageUrl: pictureGet() }, `ra-mode-active-${raGameId}`, ACTIVE_MS)
  }

  const hardcoreTell = (raGameId: number) => {
    const { isHardcore, title } = gameGet()
    if (!isHardcore || isHardcoreTold || isRuledOut(raGameId)) return
    // Set only after the check, so a call while hardcore mode is still off leaves the notice open
    // for `hardcoreChanged`.
    isHardcoreTold = true
    const content = {
      bannerLabel: 'RetroAchievements Hardcore',
      title: 'Hardcore mode is on',
      description: `${title} — save states and cheats are disabled`,
      hardcore: true,
    }
    noticeShow({ ...content, imageUrl: pictureGet() }, `ra-mode-hardcore-${raGameId}`, ACTIVE_MS)
  }

  // Reached from the timer, a session answer or a picture. The first to come shows the notice, and
  // `activeNotice` stops the others.
  const activeTell = (raGameId: number) => {
    clearTimeout(activeTimer)
    if (activeNotice || isRuledOut(raGameId)) return
    activeShow(raGameId)
    hardcoreTell(raGameId)
  }

  const unavailableTell = (raGameId: number) => {
    if (unavailable.has(raGameId)) return
    unavailable.add(raGameId)
    const content = {
      bannerLabel: 'RetroAchievements Unavailable',
      title: gameGet().title,
      description: 'Try a different version.',
    }
    noticeShow(content, `ra-mode-unsupported-${raGameId}`, UNAVAILABLE_MS)
  }

  const notActiveTell = () => {
    if (isSessionSeen) return
    const { gameId, title } = gameGet()
    const content = {
      bannerLabel: 'RetroAchievements Not Active',
      title,
      description: 'Signed in, but no game session was detected.',
    }
    noticeShow(content, `ra-login-no-session-${gameId}`, NOT_ACTIVE_MS)
  }

  return {
    sessionStarted({ raGameId: raGameIdTold, supported }: RaSessionStart) {
      isSessionSeen = true
      clearTimeout(sessionTimer)
      // An answer may not name its game, and then the running one counts. If that is unknown as
      // well, the session is seen but no status is stored.
      const raGameId = raGameIdTold ?? gameGet().raGameId
      if (raGameId <= 0) return
      // Has to come before the notices: `isRuledOut` reads the store, and an "unsupported" left
      // there would hold back the Active notice.
      raSessionStatusSet(raGameId, supported ? 'supported' : 'unsupported')
      clearTimeout(activeTimer)
      if (!supported) unavailableTell(raGameId)
      else if (imageUrl) activeTell(raGameId)
      else activeTimer = setTimeout(() => activeTell(raGameId), PICTURE_WAIT_MS)
    },

    signedIn() {
      clearTimeout(sessionTimer)
      sessionTimer = setTimeout(notActiveTell, SESSION_WAIT_MS)
    },

    pictureFetched({ imageUrl: fetchedUrl }: RaMedia) {
      const { raGameId } = gameGet()
      // `isRuledOut` is also true for id 0. The check for a known id lets a picture that comes
      // before the id be kept, so that the session answer need not wait for one.
      if (raGameId > 0 && isRuledOut(raGameId)) return
      imageUrl ??= fetchedUrl
      if (raGameId <= 0) return
      if (!activeNotice) activeTell(raGameId)
      else if (activeNotice.raGameId === raGameId && !activeNotice.hasPicture) activeShow(raGameId)
    },

    /** Hardcore mode may only be known after the game has begun. */
    hardcoreChanged() {
      // Before the Active notice there is nothing to do, since `activeTell` also tells of hardcore
      // mode.
      if (activeNotice) hardcoreTell(gameGet().raGameId)
    },

    // Without this a waiting timer would still show its notice after the game has ended.
    end() {
      clearTimeout(activeTimer)
      clearTimeout(sessionTimer)
    },
  }
}
