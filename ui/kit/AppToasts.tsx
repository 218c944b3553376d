import type { CSSProperties, ReactElement } from 'react'
import toast, { Toaster, type ToastOptions } from 'react-hot-toast'

const CARD: CSSProperties = {
  borderRadius: 10,
  background: '#111820',
  color: '#fff',
  border: '1px solid #374151',
}

const SUCCESS: ToastOptions = { style: CARD, iconTheme: { primary: '#f59e0b', secondary: '#FFFAEE' } }

const ERROR: ToastOptions = {
  style: { ...CARD, minWidth: 650, textAlign: 'left' },
  iconTheme: { primary: '#ef4444', secondary: '#FFFAEE' },
}

/** What is said again while it still stands there is no second toast: a day's work on every system says it once. */
const idOf = (content: string | ReactElement) => (typeof content === 'string' ? content : undefined)

/** Tells the player that something worked. Returns the toast's identifier. */
export const toastSuccess = (content: string | ReactElement, durationMs = 4000): string =>
  toast.success(content, { ...SUCCESS, id: idOf(content), duration: durationMs })

/** Tells the player what went wrong, for long enough to read it. Returns the toast's identifier. */
export const toastError = (content: string | ReactElement, durationMs = 10_000): string =>
  toast.error(<span style={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>{content}</span>, {
    ...ERROR,
    id: idOf(content),
    duration: durationMs,
  })

/** The window's one stack of toasts. Those of the toast kit itself, which are short and go sooner, look the same. */
export function AppToastHost() {
  return (
    <Toaster
      position="bottom-right"
      containerStyle={{ top: 'var(--toasts-top, 1rem)', bottom: 'var(--toasts-bottom, 1rem)', right: '1rem' }}
      toastOptions={{ style: CARD, success: SUCCESS, error: { iconTheme: ERROR.iconTheme } }}
    />
  )
}
