/*
 * Runs the first screen: which system is chosen, whether the strip or the body has the focus, and
 * where input goes. The address holds the system, and the body is drawn from it. The marked tab
 * and the focus are live states read through getters, so quick presses count from the latest
 * choice and not from the last one drawn. Through a shared ref the page asks the body to take the
 * focus, handle an action, open a dialog or name its place.
 */
import { useLayoutEffect, useRef } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import type { SystemCodeType } from '../../../common/enumerations'
import { BigPictureMessage } from '../../bigPictureKit/BigPictureMessage'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { SystemTabStrip } from '../../bigPictureKit/SystemTabStrip'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import type { InputAction } from '../../input/InputBus'
import { Button } from '../../kit/buttons/Button'
import { BIG_PICTURE_DASHBOARD_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { useVisibleSystems } from '../../state/systems/useVisibleSystems'
import { DashboardBody } from './DashboardBody'
import type { HomeBody } from './HomeBody'
import { SystemBody } from './SystemBody'

/** How many systems L1 and R1 move on. */
const PAGE = 5

/** Null for the dashboard. */
const systemOf = (query: URLSearchParams): SystemCodeType | null =>
  query.get('view') === 'dashboard' ? null : (query.get('code') as SystemCodeType | null) || null

/**
 * The reverse of systemOf: the address written here is read back as the same code, or as null for
 * the dashboard.
 */
const stripHref = (code: SystemCodeType | null): string =>
  code ? `/bigPicture?${new URLSearchParams({ code })}` : BIG_PICTURE_DASHBOARD_ROUTE

/**
 * A zone in the address asks for the focus to start below the strip.
 */
const isBodyAsked = (query: URLSearchParams) => ['dashboard', 'games'].includes(query.get('zone') ?? '')

/**
 * The first screen of the TV mode: the strip of systems, and below it the dashboard or the games of a system. Either the
 * strip or what is below it has the focus.
 */
export function BigPictureHomePage() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  const systems = useVisibleSystems()
  const systemCode = systemOf(query)
  const bodyRef = useRef<HomeBody | null>(null)
  const [isBodyFocused, bodyFocus, isBodyFocusedGet] = useLiveState(() => isBodyAsked(query))
  // The tab is marked at the press, while the games of its system are still to be drawn.
  const [tabCode, tabCodeSet, tabCodeGet] = useLiveState(systemCode)
  // Follows changes of address while the page stays mounted. An address without a zone leaves the
  // focus as it is, so this effect can move the focus into the body but not out of it.
  useLayoutEffect(() => {
    if (isBodyAsked(query)) bodyFocus(true)
    // The address itself, which may be ahead of what React has drawn.
    tabCodeSet(systemOf(new URLSearchParams(window.location.search)))
  }, [query, bodyFocus, tabCodeSet])

  // The focus goes to the strip even when the system is already chosen; just the navigation is
  // skipped then. The tab is set before navigating, so that the next press counts from it.
  // Replacing the address keeps a walk along the strip from filling the browser history.
  const homeShow = (code: SystemCodeType | null) => {
    bodyFocus(false)
    if (code === tabCodeGet()) return
    tabCodeSet(code)
    navigate(stripHref(code), { replace: true })
  }

  /** L2 and R2 go round: the dashboard stands between the last system and the first. */
  const systemStep = (step: 1 | -1) => {
    const at = systems.findIndex(({ code }) => code === tabCodeGet())
    // From the dashboard, at(0) is the first system and at(-1) the last. From a system, a step
    // past either end finds nothing and gives null, the dashboard: with 3 systems, index 3 or -1.
    // A code that is not in the list does nothing.
    if (tabCodeGet() === null) homeShow(systems.at(step === 1 ? 0 : -1)?.code ?? null)
    else if (at >= 0) homeShow(systems[at + step]?.code ?? null)
  }

  const stripAction = (action: InputAction): boolean => {
    const isDashboard = tabCodeGet() === null
    const at = systems.findIndex(({ code }) => code === tabCodeGet())
    const last = systems.length - 1
    // An index outside the list is ignored, so moving right on the last system stays there instead
    // of going round.
    const tabShow = (index: number) => {
      const system = systems[index]
      if (system) homeShow(system.code)
    }
    switch (action) {
      case 'moveLeft':
        if (isDashboard) return true
        // Covers the first system and also a code that is not in the list, where the index is -1.
        if (at <= 0) homeShow(null)
        else tabShow(at - 1)
        return true
      case 'moveRight':
        tabShow(isDashboard ? 0 : at + 1)
        return true
      case 'tabPrev':
        // Stops at the first system and does not go on to the dashboard: from index 3 it goes to
        // 0.
        if (!isDashboard) tabShow(Math.max(0, at - PAGE))
        return true
      case 'tabNext':
        // The dashboard counts as the tab before index 0, so five tabs on from it is index 4. With
        // 3 systems the limit is 2; with none it is -1, and nothing happens.
        tabShow(Math.min(last, isDashboard ? PAGE - 1 : at + PAGE))
        return true
      case 'moveDown':
      case 'confirm':
        // With a system in the address but no systems to show, there is no body to enter, so the
        // press leads to the dashboard.
        if (!isDashboard && systems.length === 0) homeShow(null)
        // Until the chosen system is drawn, the screen still shows the games of the one before.
        else if (tabCodeGet() === systemCode && bodyRef.current?.canFocus()) bodyFocus(true)
        return true
      case 'back':
      case 'returnToAnchor':
        homeShow(null)
        return true
      default:
        return false
    }
  }

  // The body names its place while it has the focus; without one, the address of the marked tab
  // serves.
  const placeHref = () => (isBodyFocusedGet() && bodyRef.current?.placeHref()) || stripHref(tabCodeGet())
  // The order matters. The menu and the system switch work wherever the focus is, and the body may
  // open a dialog even while the strip has it. After that the focus decides who gets the action.
  useScreenInput((action) => {
    if (action === 'menu') useBigPictureStore.getState().openBigPictureMenu(placeHref())
    else if (action === 'pagePrev') systemStep(-1)
    else if (action === 'pageNext') systemStep(1)
    else if (bodyRef.current?.dialogOpen(action)) return true
    else if (isBodyFocusedGet()) return bodyRef.current?.actionHandle(action) ?? false
    else return stripAction(action)
    return true
  })

  const heading = systemCode && (
    <h1 className="sr-only">{systems.find(({ code }) => code === systemCode)?.title || systemCode}</h1>
  )
  // Comes after all hooks, so that their order stays the same when the list of systems fills or
  // empties.
  if (systemCode && systems.length === 0)
    return (
      <>
        {heading}
        <BigPictureMessage
          title="No systems available"
          text="Set up emulators in Settings to see your systems here."
          action={<Button onClick={() => navigate(BIG_PICTURE_DASHBOARD_ROUTE)}>Go Back</Button>}
        />
      </>
    )
  // Both bodies get the same props. SystemBody is also keyed by its code, so a change of system
  // mounts a new one with fresh state.
  const body = { isFocused: isBodyFocused, bodyRef, onLeave: () => bodyFocus(false) }
  return (
    <>
      {heading}
      <SystemTabStrip
        systems={systems}
        selectedIndex={Math.max(
          0,
          systems.findIndex(({ code }) => code === tabCode),
        )}
        isFocused={!isBodyFocused}
        isDashboardSelected={tabCode === null}
        onSelect={homeShow}
        onDashboardSelect={() => homeShow(null)}
      />
      {systemCode ? <SystemBody key={systemCode} systemCode={systemCode} {...body} /> : <DashboardBody {...body} />}
      {systemCode ? (
        <ControllerHintBar l2R2Label="Switch system" />
      ) : (
        <ControllerHintBar dashboardMode hideSortFilter />
      )}
    </>
  )
}
