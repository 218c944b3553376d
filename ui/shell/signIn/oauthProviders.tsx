import type { ReactElement } from 'react'

export interface OauthProvider {
  id: 'google' | 'facebook' | 'apple'
  label: string
  logo: ReactElement
}

/** The coloured parts of the logo's ring, in percent of it, clockwise from the right. */
const GOOGLE_ARCS = [
  { color: '#4285f4', from: 0, length: 14 },
  { color: '#34a853', from: 12, length: 30 },
  { color: '#fbbc05', from: 41, length: 18 },
  { color: '#ea4335', from: 58, length: 31 },
]

/** The services with whose accounts a player can sign up, in the order of their buttons. */
export const OAUTH_PROVIDERS: readonly OauthProvider[] = [
  {
    id: 'google',
    label: 'Create with Google',
    logo: (
      <svg viewBox="0 0 24 24" width={18} height={18} aria-hidden="true">
        {GOOGLE_ARCS.map(({ color, from, length }) => (
          <circle
            key={color}
            cx={12}
            cy={12}
            r={8.8}
            fill="none"
            stroke={color}
            strokeWidth={4.2}
            pathLength={100}
            strokeDasharray={`${length} ${100 - length}`}
            strokeDashoffset={-from}
          />
        ))}
        <path d="M12 9.9h10.8v4.2H12z" fill="#4285f4" />
      </svg>
    ),
  },
  {
    id: 'facebook',
    label: 'Create with Facebook',
    logo: (
      <svg viewBox="0 0 24 24" width={18} height={18} aria-hidden="true">
        <circle cx={12} cy={12} r={12} fill="#1877f2" />
        <path d="M12.3 24V11.4c0-3 1.2-4.5 4.4-4.5M8.6 13.6h7.2" fill="none" stroke="#fff" strokeWidth={3.2} />
      </svg>
    ),
  },
  {
    id: 'apple',
    label: 'Create with Apple',
    logo: (
      <svg viewBox="0 0 24 24" width={18} height={18} aria-hidden="true">
        <path
          d="M12.2 7.3c1.2 0 2.4-1.2 4.3-1.2 1.7 0 3.2.9 4.1 2.3-3.8 2.2-3.1 7.3.6 8.8-.8 2.3-2.8 5.7-4.9 5.7-1.4 0-2.1-.9-3.9-.9s-2.6.9-3.9.9C5.7 22.9 2.9 17.6 2.9 13.2c0-4.3 2.6-7 5.3-7 1.8 0 2.9 1.1 4 1.1z"
          fill="#fff"
        />
        <path d="M12.1 5.8c-.2-2.6 1.9-4.9 4.3-5.1.3 2.7-1.9 5.1-4.3 5.1z" fill="#fff" />
      </svg>
    ),
  },
]
