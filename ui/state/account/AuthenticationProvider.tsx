import {
  createContext,
  type ReactNode,
  startTransition,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { useNavigate } from 'react-router'
import { StorageKey } from '../../../common/enumerations'
import type { Profile } from '../../../common/records'
import { isServiceFailure, isSessionExpired, SESSION_EXPIRED, type ServiceAnswer } from '../../../common/serviceAnswer'
import { answerWithin } from '../loader/answerWithin'
import { uiLogAdd } from '../log/uiLog'
import { historyStartMark } from '../navigation/historyStart'
import { useAppLoadingStore } from '../start/AppLoadingStore'
import { serviceWait, serviceWaitBegin } from '../start/serviceWait'
import { accountGuard, accountStoresClear } from './accountStores'
import { lastPlayerForget } from './lastPlayerForget'
import { sessionEndWhenFree } from './sessionEndHold'

interface AuthUser {
  userName: string | null
  userThumb: string | null
  userId: Profile['id'] | null
  userType: Profile['type'] | null
  betaFeatures: Profile['betaFeatures']
}

export interface AuthContextValue extends AuthUser {
  /** Of the signed-in player; null when signed out. */
  token: string | null
  /** Begins a session. */
  tokenSet(token: string): Promise<void>
  /** Ends the session in the UI. The stored token and the screen are the caller's. */
  tokenRemove(): Promise<void>
  /** Shows a name or picture that the player has just changed. */
  updateAuthUserDisplay(changes: Partial<Pick<AuthUser, 'userName' | 'userThumb'>>): void
}

const userNone: AuthUser = { userName: null, userThumb: null, userId: null, userType: null, betaFeatures: null }

const AuthContext = createContext<AuthContextValue>({
  ...userNone,
  token: null,
  tokenSet: async () => {},
  tokenRemove: async () => {},
  updateAuthUserDisplay: () => {},
})

export const useAuth = (): AuthContextValue => useContext(AuthContext)

const signedOutPaths = ['/login', '/signup', '/forgot-password']
/**
 * The screens from which a new session goes on to the library. On any other, `tokenSet` leaves the player where he is.
 */
export const sessionStartPath = /^\/(login|auth|signup)\/?$/

const pathGet = () => window.location.pathname
const errorLog = (text: string, error: unknown) =>
  uiLogAdd('error', `[AuthenticationProvider] ${text}: ${error instanceof Error ? error.message : error}`)

/** The session of the one signed-in player, and the first choice of a screen. */
export function AuthenticationProvider({ children }: { children: ReactNode }) {
  const [token, setToken] = useState<string | null>(null)
  const [user, setUser] = useState(userNone)
  const [isLoading, setIsLoading] = useState(true)
  const tokenHeld = useRef<string | null>(null)
  const navigate = useNavigate()
  const navigateLatest = useRef(navigate)
  navigateLatest.current = navigate
  const screenOpen = useCallback((path: string, replace = true) => navigateLatest.current(path, { replace }), [])

  const tokenRemove = useCallback(async () => {
    tokenHeld.current = null
    accountStoresClear()
    setToken(null)
    // `userName` stays: a later start without a connection greets the player by it.
    setUser(({ userName }) => ({ ...userNone, userName }))
  }, [])

  const sessionReject = useCallback(async () => {
    await tokenRemove()
    screenOpen('/login/')
  }, [tokenRemove, screenOpen])

  const sessionBegin = useCallback(
    async (next: string) => {
      const isRenewal = next === tokenHeld.current
      if (!isRenewal) accountStoresClear()
      // Nobody waits for a session that is only renewed, so a slow service gets its time.
      const answerWait = <Answer,>(answer: Promise<Answer>) => (isRenewal ? answerWithin(answer) : serviceWait(answer))
      // A renewal ignores a refusal: `onAuthError` below hears of it, too, and signs out once no game runs any more.
      const refusalTake = () => (isRenewal ? undefined : sessionReject())
      const isCurrentSession = accountGuard()
      tokenHeld.current = next
      setToken(next)
      let isSignIn = false
      try {
        if (!isRenewal) isSignIn = await tokenStore(next, isCurrentSession)
      } catch (error) {
        await tokenRemove()
        throw error
      }
      if (!isCurrentSession()) return
      if (isSignIn) setUser(userNone)

      const appAnswer = await answerWait(ipc.apiApp.appUpsert()).catch((error: unknown) => {
        errorLog('appUpsert failed during tokenSet', error)
        return null
      })
      if (!isCurrentSession()) return
      if (isSessionExpired(appAnswer)) return refusalTake()

      const profile = await answerWait(ipc.apiAuth.profileGet()).catch(() => undefined)
      if (!isCurrentSession()) return
      if (isSessionExpired(profile)) return refusalTake()
      const userNext = await userFromProfile(profile)
      if (!isCurrentSession()) return
      if (!isRenewal || userNext.userId !== null) setUser(userNext)
      if (!sessionStartPath.test(pathGet())) return
      // A new entry takes the place of all that "forward" could lead to.
      screenOpen('/library/dashboard', !isSignIn)
      if (isSignIn) historyStartMark()
    },
    [tokenRemove, sessionReject, screenOpen],
  )
  const tokenSet = useCallback(
    (next: string) => {
      if (next !== tokenHeld.current) serviceWaitBegin()
      return sessionBegin(next)
    },
    [sessionBegin],
  )

  const updateAuthUserDisplay = useCallback<AuthContextValue['updateAuthUserDisplay']>((changes) => {
    setUser((current) => ({
      ...current,
      ...('userName' in changes && { userName: changes.userName ?? null }),
      ...('userThumb' in changes && { userThumb: changes.userThumb ?? null }),
    }))
  }, [])

  useEffect(
    () =>
      ipc.apiAuth.onAuthError(({ statusCode }) => {
        // The program also calls the service before anybody has signed in. Such a refusal ends no session.
        const { current: token } = tokenHeld
        if (statusCode !== SESSION_EXPIRED.statusCode || token === null) return
        sessionEndWhenFree(() => {
          if (tokenHeld.current === token) void sessionReject()
        })
      }),
    [sessionReject],
  )

  useEffect(() => {
    const authLoad = async () => {
      serviceWaitBegin()
      const stored = (await ipc.apiLocalStorage.get(StorageKey.TOKEN)) as string | null | undefined
      if (!stored) {
        if (!signedOutPaths.some((path) => pathGet().startsWith(path))) screenOpen('/signup/')
      } else if (isSessionExpired(await serviceWait(ipc.apiAuth.profileGet()))) await sessionReject()
      else await sessionBegin(stored)
    }
    authLoad()
      .catch((error) => {
        errorLog('authLoad failed', error)
        // "/auth" shows only a spinner, and the player could not leave it.
        if (pathGet().startsWith('/auth')) screenOpen('/login/')
      })
      // A transition like the change of the screen, so that the old screen is never drawn in between.
      .finally(() => startTransition(() => setIsLoading(false)))
  }, [sessionBegin, sessionReject, screenOpen])

  useEffect(() => useAppLoadingStore.getState().setAuthLoading(isLoading), [isLoading])

  const value = useMemo(
    () => ({ ...user, token, tokenSet, tokenRemove, updateAuthUserDisplay }),
    [user, token, tokenSet, tokenRemove, updateAuthUserDisplay],
  )
  return <AuthContext value={value}>{children}</AuthContext>
}

/**
 * The core reads the stored token for every call, so nothing may be asked before it is there. Answers whether a player has
 * signed in: at a start, the token is stored already.
 */
async function tokenStore(token: string, isCurrentSession: () => boolean): Promise<boolean> {
  const isSignIn = (await ipc.apiLocalStorage.get(StorageKey.TOKEN)) !== token
  if (isSignIn) {
    historyStartMark()
    await lastPlayerForget()
  }
  if (isCurrentSession()) await ipc.apiLocalStorage.set(StorageKey.TOKEN, token)
  return isSignIn
}

/** Without a profile or a name in it, the player keeps the name of the last time. */
async function userFromProfile(answer: ServiceAnswer<Profile> | undefined): Promise<AuthUser> {
  const profile: Partial<Profile> = isServiceFailure(answer) ? {} : (answer ?? {})
  return {
    userName: await userNameKeep(profile.name?.trim()),
    userThumb: profile.thumb ?? null,
    userId: profile.id ?? null,
    userType: profile.type ?? null,
    betaFeatures: profile.betaFeatures ?? null,
  }
}

async function userNameKeep(name: string | undefined): Promise<string | null> {
  try {
    if (name) await ipc.apiLocalStorage.set(StorageKey.USER_NAME, name)
    else return ((await ipc.apiLocalStorage.get(StorageKey.USER_NAME)) as string | undefined) ?? null
  } catch (error) {
    errorLog('The stored user name is out of reach', error)
  }
  return name || null
}
