import type { ReactNode } from 'react'
import { AppToastHost } from '../../kit/AppToasts'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { useAppLoading } from '../../state/start/AppLoadingStore'
import { LoadingOverlay } from '../signIn/LoadingOverlay'
import { ThemeEditorPanel } from './ThemeEditorPanel'

/** The area of the screens. None is drawn before session, settings and theme are known. */
export function RootFrame({ children }: { children: ReactNode }) {
  const isLoading = useAppLoading()
  const { themeEditorIsOpen } = useLayout()
  return (
    <>
      <LoadingOverlay active={isLoading} />
      {!isLoading && (
        <>
          <div className="flex min-h-0 flex-1 flex-col">
            <div className="flex min-h-0 flex-1">
              <div
                className={`shrink-0 overflow-hidden bg-black transition-[width] duration-300 ${themeEditorIsOpen ? 'w-48' : 'w-0'}`}
              >
                {themeEditorIsOpen && <ThemeEditorPanel />}
              </div>
              <div className="min-w-0 flex-1">{children}</div>
            </div>
          </div>
          <AppToastHost />
        </>
      )}
    </>
  )
}
