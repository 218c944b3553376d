import { createContext, type ReactNode, useContext, useMemo, useState } from 'react'
import { type AppSettingsContextValue, useAppSettings } from './AppSettingsProvider'

export type TitleBarMode = 'default' | 'minimal'

export interface LayoutContextValue
  extends Pick<
    AppSettingsContextValue,
    'systemMenuMinimized' | 'setSystemMenuMinimized' | 'themeEditorIsOpen' | 'setThemeEditorIsOpen'
  > {
  titleBarMode: TitleBarMode
  setTitleBarMode(mode: TitleBarMode): void
}

const LayoutContext = createContext<LayoutContextValue | null>(null)

/** What the frame of the window needs to know; stands inside the app settings provider. */
export function LayoutProvider({ children }: { children: ReactNode }) {
  const { systemMenuMinimized, setSystemMenuMinimized, themeEditorIsOpen, setThemeEditorIsOpen } = useAppSettings()
  const [titleBarMode, setTitleBarMode] = useState<TitleBarMode>('default')
  const value = useMemo(
    () => ({
      systemMenuMinimized,
      setSystemMenuMinimized,
      themeEditorIsOpen,
      setThemeEditorIsOpen,
      titleBarMode,
      setTitleBarMode,
    }),
    [systemMenuMinimized, setSystemMenuMinimized, themeEditorIsOpen, setThemeEditorIsOpen, titleBarMode],
  )
  return <LayoutContext value={value}>{children}</LayoutContext>
}

export function useLayout(): LayoutContextValue {
  const value = useContext(LayoutContext)
  if (!value) throw new Error('useLayout must be used within a Layout Provider')
  return value
}
