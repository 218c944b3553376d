import { createContext, useCallback, useContext } from 'react'
import { matchRoutes, type RouteObject } from 'react-router'

/** The program's table of routes. */
export const RoutesContext = createContext<RouteObject[]>([])

/**
 * Tells whether the program has a page at an address. Menus offer only ways that lead somewhere, and a new
 * page appears in them as soon as it has a route.
 */
export function usePageExists(): (href: string) => boolean {
  const routes = useContext(RoutesContext)
  return useCallback(
    (href) => {
      const route = matchRoutes(routes, href)?.at(-1)?.route
      return route !== undefined && !route.path?.endsWith('*')
    },
    [routes],
  )
}
