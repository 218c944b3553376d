import { useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { isAnswerLost, isServiceFailure, SERVICE_BUSY } from '../../../common/serviceAnswer'
import { AlertBox } from '../../kit/AlertBox'
import { Button, FormTextInput, TextLink } from '../../kit/ComponentKit'
import { useIsShown } from '../../kit/useIsShown'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { ipcErrorMessage, SERVICE_SILENT } from '../../state/loader/channelErrors'
import { OAUTH_PROVIDERS, type OauthProvider } from './oauthProviders'
import { SignInTitle } from './SignInTitle'
import { useAccountCreate } from './useAccountCreate'
import { type BrowserSignInOptions, useBrowserSignIn } from './useBrowserSignIn'

interface SignUpForm {
  username: string
  email: string
  password: string
}

const SIGN_UP_FAILED = 'Unable to create your account.'

const fields = [
  {
    name: 'username',
    label: 'Username',
    type: 'text',
    rules: { minLength: { value: 1, message: 'Required' } },
  },
  {
    name: 'email',
    label: 'Email',
    type: 'email',
    rules: { pattern: { value: /^[^\s@]+@[^\s@]+\.[^\s@]+$/, message: 'Enter a valid email' } },
  },
  {
    name: 'password',
    label: 'Password',
    type: 'password',
    rules: { minLength: { value: 8, message: 'At least 8 characters' } },
  },
] satisfies { name: keyof SignUpForm; label: string; type: string; rules: object }[]

const browserSignUp: BrowserSignInOptions<OauthProvider['id']> = {
  pageUrl: ({ verificationUri, userCode }, provider) =>
    `${new URL(verificationUri).origin}/auth/device-oauth-start?provider=${encodeURIComponent(provider)}&code=${encodeURIComponent(userCode)}`,
  texts: {
    startFailed: 'Unable to start browser sign-in. Please try again.',
    expired: 'Browser sign-in timed out. Please try again.',
    pollFailed: 'Unable to check browser sign-in status. Please try again.',
  },
}

export function SignUpPage() {
  const { tokenSet } = useAuth()
  const form = useForm<SignUpForm>()
  const browser = useBrowserSignIn(browserSignUp)
  const accountCreate = useAccountCreate()
  const isShown = useIsShown()
  const [formError, setFormError] = useState<string | null>(null)
  const { isSubmitting } = form.formState
  const isBusy = isSubmitting || browser.wayPending !== null
  const error = formError ?? browser.error

  const signUp = async ({ username, email, password }: SignUpForm) => {
    browser.cancel()
    setFormError(null)
    try {
      const answer = await accountCreate(username.trim(), email.trim(), password)
      // He may be signing in to another account by now.
      if (!isShown()) return
      if (!isServiceFailure(answer) && answer?.access_token) await tokenSet(answer.access_token)
      else setFormError(refusalText(answer))
    } catch (failure) {
      setFormError(ipcErrorMessage(failure, SIGN_UP_FAILED))
    }
  }

  return (
    <section className="sign-in-panel flex w-[380px] max-w-full flex-col gap-5">
      <SignInTitle>
        Create your <span className="theme-gradient whitespace-nowrap bg-clip-text text-transparent">account</span>
      </SignInTitle>
      <FormProvider {...form}>
        <form noValidate onSubmit={form.handleSubmit(signUp)} className="flex flex-col gap-4">
          {fields.map((field) => (
            <FormTextInput key={field.name} {...field} required disabled={isBusy} />
          ))}
          {error && <AlertBox type="error" message={error} />}
          <Button type="submit" className="mt-1" loading={isSubmitting} disabled={isBusy}>
            Create account
          </Button>
        </form>
      </FormProvider>
      <div className="sign-in-or">or</div>
      <div className="flex flex-col gap-2">
        {OAUTH_PROVIDERS.map(({ id, label, logo }) => (
          <button
            key={id}
            type="button"
            className="sign-in-provider"
            disabled={isBusy}
            onClick={() => {
              setFormError(null)
              form.clearErrors()
              void browser.start(id)
            }}
          >
            {browser.wayPending === id ? (
              'Waiting for browser…'
            ) : (
              <>
                {logo}
                {label}
              </>
            )}
          </button>
        ))}
      </div>
      {browser.userCode && (
        <AlertBox
          type="warning"
          message={
            <>
              Code <strong className="font-mono text-bright tracking-[0.2em]">{browser.userCode}</strong> — finish
              sign-in in the browser if prompted.
            </>
          }
        />
      )}
      <p className="text-center">
        Already have an account? <TextLink to="/login/">Log in here</TextLink>
      </p>
    </section>
  )
}

function refusalText(answer: unknown): string {
  if (isAnswerLost(answer)) return `${SERVICE_SILENT} Please try again.`
  const message = (answer as { message?: unknown } | null)?.message
  if (message === SERVICE_BUSY.message) return SERVICE_BUSY.message
  return Array.isArray(message) && message.length ? message.join(' ') : SIGN_UP_FAILED
}
