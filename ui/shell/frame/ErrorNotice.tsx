import type { CSSProperties } from 'react'
import type { ErrorScreenProps } from '../../kit/ErrorBoundary'

interface ErrorNoticeProps extends ErrorScreenProps {
  text: string
  height: string
}

// The window's zoom must not shrink it until nobody can read it.
const TEXT_SIZE = 'max(14px, 13px / var(--page-zoom, 1))'

const button: CSSProperties = {
  padding: '10px 20px',
  borderRadius: 8,
  fontSize: TEXT_SIZE,
  fontWeight: 500,
  cursor: 'pointer',
}
const filled: CSSProperties = { ...button, border: '1px solid #6366f1', background: '#6366f1', color: '#fff' }
const outlined: CSSProperties = { ...button, border: '1px solid #4b5563', background: 'transparent', color: '#e0e0e0' }

/** Has fixed colours and sizes, because the theme or the kit may be what failed. */
export function ErrorNotice({ text, height, reset }: ErrorNoticeProps) {
  return (
    <div
      role="alert"
      style={{
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        width: '100%',
        height,
        padding: 24,
        textAlign: 'center',
        color: '#e0e0e0',
      }}
    >
      <div aria-hidden="true" style={{ fontSize: '3rem', lineHeight: 1.2, color: '#fbbf24' }}>
        ⚠
      </div>
      <h1 style={{ margin: '16px 0 8px', fontSize: 24, fontWeight: 600, lineHeight: 1.3 }}>Something went wrong</h1>
      <p style={{ maxWidth: 460, margin: '0 0 28px', fontSize: TEXT_SIZE, lineHeight: 1.6, color: '#9ca3af' }}>
        {text}
      </p>
      <div style={{ display: 'flex', gap: 12 }}>
        <button type="button" style={filled} onClick={reset}>
          Try Again
        </button>
        <button type="button" style={outlined} onClick={() => window.location.assign('/library/dashboard')}>
          Go to Home
        </button>
        <button type="button" style={outlined} onClick={() => window.location.reload()}>
          Reload App
        </button>
      </div>
    </div>
  )
}
