import { focusHolder } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'
import { AlertBox } from '../../kit/AlertBox'
import { Button, TextLink } from '../../kit/ComponentKit'
import { SignInTitle } from './SignInTitle'
import { type BrowserSignInOptions, useBrowserSignIn } from './useBrowserSignIn'

const browserLogin: BrowserSignInOptions<'login'> = {
  pageUrl: (code) => code.verificationUriComplete,
  texts: {
    startFailed: 'Unable to start browser login. Please try again.',
    expired: 'Device login expired. Please try again.',
    pollFailed: 'Unable to check browser login status. Please try again.',
  },
}

export function DeviceLoginPage() {
  const { wayPending, userCode, error, start } = useBrowserSignIn(browserLogin)
  const isWaiting = wayPending !== null

  // "confirm" starts the login at once, without moving the focus to the button first.
  useInputScope((action) => {
    if (action !== 'confirm' || isWaiting || focusHolder()) return false
    void start('login')
    return true
  })

  return (
    <div className="flex w-[500px] max-w-full flex-col gap-4">
      <div className="sign-in-panel flex flex-col gap-6">
        <SignInTitle text="Your browser opens, and you come back signed in.">Log in to Vantor</SignInTitle>
        <Button className="h-12 text-base" loading={isWaiting} onClick={() => start('login')}>
          Continue in browser
        </Button>
        {userCode && (
          <p className="sign-in-code" aria-live="polite">
            Enter code <strong className="theme-gradient bg-clip-text text-transparent">{userCode}</strong> in the
            browser window.
          </p>
        )}
        <p className="text-center">
          New to Vantor? <TextLink to="/signup/">Create an account</TextLink>
        </p>
      </div>
      {error && <AlertBox type="warning" message={error} />}
    </div>
  )
}
