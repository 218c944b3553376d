import { isRaTrouble, type RaLogin, type RaMedia, type RaSessionStart } from '../session/RaRequestObserver'
import { raSessionStatusGet, raSessionStatusSet } from './RaSessionStatusStore'
import { type RaToastContent, raToastShow } from './raToastShow'

/** The running game. Title and icon may arrive while a notice is waiting. */
interface RaNoticeGame {
  gameId: string
  /** 0 until it is known. */
  raGameId: number
  title: string
  iconUrl?: string
  /** The game runs in hardcore mode, and is on screen. */
  isHardcore: boolean
}

/** The core often loads the game's picture right after the session has started. The notice waits for it. */
const PICTURE_WAIT_MS = 1200
const SESSION_WAIT_MS = 6000

const ACTIVE_MS = 4500
const UNAVAILABLE_MS = 5500
const NOT_ACTIVE_MS = 6000

const noticeShow = (
  content: Omit<RaToastContent, 'points' | 'hardcore'> & { hardcore?: boolean },
  id: string,
  durationMs: number,
) => raToastShow({ hardcore: false, ...content, points: 0 }, { id, durationMs })

/** The notices of one game: whether its achievements count, and whether in hardcore mode. Each is shown once. */
export function raNoticesCreate(gameGet: () => RaNoticeGame) {
  /** The site counts what is earned from now on. That it has achievements for the game is not enough. */
  let isSessionAccepted = false
  let isTroubleTold = false
  let activeNotice: { raGameId: number; hasPicture: boolean } | null = null
  let isHardcoreTold = false
  let imageUrl: string | undefined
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

  const hardcoreNoticeShow = (raGameId: number) => {
    const { isHardcore, title } = gameGet()
    if (!isHardcore || isHardcoreTold || isRuledOut(raGameId)) return
    isHardcoreTold = true
    const content = {
      bannerLabel: 'RetroAchievements Hardcore',
      title: 'Hardcore mode is on',
      description: `${title} — save states and cheats are disabled`,
      hardcore: true,
    }
    noticeShow({ ...content, imageUrl: pictureGet() }, `ra-mode-hardcore-${raGameId}`, ACTIVE_MS)
  }

  const activeNoticeShow = (raGameId: number) => {
    clearTimeout(activeTimer)
    if (activeNotice || !isSessionAccepted || isRuledOut(raGameId)) return
    activeShow(raGameId)
    hardcoreNoticeShow(raGameId)
  }

  const unavailableNoticeShow = (raGameId: number) => {
    if (unavailable.has(raGameId)) return
    unavailable.add(raGameId)
    const content = {
      bannerLabel: 'RetroAchievements Unavailable',
      title: gameGet().title,
      description: 'Try a different version.',
    }
    noticeShow(content, `ra-mode-unsupported-${raGameId}`, UNAVAILABLE_MS)
  }

  const notActiveNoticeShow = (description: string) => {
    if (isSessionAccepted || isTroubleTold) return
    isTroubleTold = true
    const { gameId, title } = gameGet()
    const content = { bannerLabel: 'RetroAchievements Not Active', title, description }
    noticeShow(content, `ra-login-no-session-${gameId}`, NOT_ACTIVE_MS)
  }

  const sessionAwait = () => {
    clearTimeout(sessionTimer)
    const tell = () => notActiveNoticeShow('Signed in, but no game session was detected.')
    sessionTimer = setTimeout(tell, SESSION_WAIT_MS)
  }

  return {
    sessionStarted({ command, raGameId: raGameIdTold, supported }: RaSessionStart) {
      clearTimeout(sessionTimer)
      if (supported && command === 'startsession') isSessionAccepted = true
      else if (supported) sessionAwait()
      const raGameId = raGameIdTold ?? gameGet().raGameId
      if (raGameId <= 0) return
      raSessionStatusSet(raGameId, supported ? 'supported' : 'unsupported')
      clearTimeout(activeTimer)
      if (!supported) unavailableNoticeShow(raGameId)
      else if (imageUrl) activeNoticeShow(raGameId)
      else activeTimer = setTimeout(() => activeNoticeShow(raGameId), PICTURE_WAIT_MS)
    },

    /** A core whose sign-in was not answered tries again, and the player is told once. */
    signInAnswered({ success, statusCode }: RaLogin) {
      if (success) sessionAwait()
      else if (isRaTrouble(statusCode)) notActiveNoticeShow('The RetroAchievements site cannot be reached.')
      else notActiveNoticeShow('The sign-in was refused. Check your credentials in the settings.')
    },

    pictureFetched({ imageUrl: fetchedUrl }: RaMedia) {
      const { raGameId } = gameGet()
      if (raGameId > 0 && isRuledOut(raGameId)) return
      imageUrl ??= fetchedUrl
      if (raGameId <= 0) return
      if (!activeNotice) activeNoticeShow(raGameId)
      else if (activeNotice.raGameId === raGameId && !activeNotice.hasPicture) activeShow(raGameId)
    },

    /** Hardcore mode may become known after the notice that achievements are on. */
    hardcoreChanged() {
      if (activeNotice) hardcoreNoticeShow(gameGet().raGameId)
    },

    end() {
      clearTimeout(activeTimer)
      clearTimeout(sessionTimer)
    },
  }
}
