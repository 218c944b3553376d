import type { ReactNode } from 'react'

/** What a sign-in screen is for, and how it goes on. */
export const SignInTitle = ({ children, text }: { children: ReactNode; text?: string }) => (
  <header className="text-center">
    <h1 className="font-semibold text-2xl text-bright tracking-tight">{children}</h1>
    {text && <p className="mt-2 text-steel">{text}</p>}
  </header>
)
