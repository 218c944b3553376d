import { type ReactNode, useEffect, useRef } from 'react'
import { useNavigate } from 'react-router'
import { SystemTabStrip } from '../../bigPictureKit/SystemTabStrip'
import { useGamepad } from '../../input/GamepadProvider'
import { BIG_PICTURE_DASHBOARD_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useVisibleSystems } from '../../state/systems/useVisibleSystems'

const systemHref = (code: string) => `/bigPicture?${new URLSearchParams({ code })}`

/** Around the pages that open from the dashboard: L2 and R2 lead on to the systems, as they do from the dashboard. */
export function BigPictureSystemsFrame({ children }: { children: ReactNode }) {
  const { bus } = useGamepad()
  const navigate = useNavigate()
  const systems = useVisibleSystems()
  const latest = useRef({ navigate, systems })
  latest.current = { navigate, systems }

  useEffect(
    () =>
      bus.subscribeGlobal((action) => {
        const { navigate, systems } = latest.current
        const system = { pagePrev: systems.at(-1), pageNext: systems[0] }[action as 'pagePrev' | 'pageNext']
        if (system) navigate(systemHref(system.code), { replace: true })
        return system !== undefined
      }),
    [bus],
  )
  return (
    <>
      <SystemTabStrip
        systems={systems}
        selectedIndex={-1}
        isFocused={false}
        isDashboardSelected
        onSelect={(code) => navigate(systemHref(code))}
        onDashboardSelect={() => navigate(BIG_PICTURE_DASHBOARD_ROUTE)}
      />
      {children}
    </>
  )
}
