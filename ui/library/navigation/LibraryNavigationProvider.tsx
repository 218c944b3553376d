/*
 * Shares the active system and the way to another one with the components below it. The address is
 * the only source: navigating writes the `code` parameter, and the changed query then yields the
 * new active system, so no state has to be kept in step.
 */
import { createContext, type ReactNode, useContext, useMemo } from 'react'
import { useSearchParams } from 'react-router'
import type { System } from '../../../common/records'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

interface LibraryNavigationValue {
  /** The system whose page is shown. */
  activeSystemCode: string | null
  navigateToSystem(system: Pick<System, 'code'>): void
}

/**
 * Used outside a provider: no system is active, and navigating does nothing.
 */
const LibraryNavigationContext = createContext<LibraryNavigationValue>({
  activeSystemCode: null,
  navigateToSystem: () => {},
})

export const useLibraryNavigation = (): LibraryNavigationValue => useContext(LibraryNavigationContext)

export function LibraryNavigationProvider({ children }: { children: ReactNode }) {
  const [query] = useSearchParams()
  const { navigate } = useHistoryNavigate()
  // `null` when the address has no `code`.
  const activeSystemCode = query.get('code')
  const value = useMemo<LibraryNavigationValue>(
    () => ({
      activeSystemCode,
      // Encoding keeps a code with characters such as `&` in one piece; reading the query decodes
      // it again.
      navigateToSystem: ({ code }) => navigate(`/library/systems/system?code=${encodeURIComponent(code)}`),
    }),
    [activeSystemCode, navigate],
  )
  return <LibraryNavigationContext value={value}>{children}</LibraryNavigationContext>
}
