/*
 * Lets the player pin, order, group and hide the systems of the side menu, in four tabs that share
 * one view and one way to change it. The view is derived on each render from the available systems
 * and the loaded settings. A tab hands over only the fields it touches; these are merged over the
 * settings, and the whole record is stored. The tabs keep no copy of their own, and none is shown
 * before it is known which systems there are.
 */
import type { ReactNode } from 'react'
import { EmulatorsUnknown } from '../../emulators/EmulatorsUnknown'
import { toastError } from '../../kit/AppToasts'
import { Checkbox, PlainButton } from '../../kit/ComponentKit'
import { SortableList } from '../../kit/choices/SortableList'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { useLoaded } from '../../state/loader/useLoaded'
import { useAvailableSystems } from '../../state/systems/SystemsStore'
import { formatSystemGroupLabel, type SystemsMenuSettings } from '../../state/systems/systemsMenu'
import { menuSettingsLoader, menuSettingsStore } from '../../state/systems/systemsMenuSettings'
import { useAreSystemsKnown } from '../../state/systems/useAreSystemsKnown'
import { SettingRow } from '../SettingRow'
import { menuViewGet, withCode } from './menuChanges'

/**
 * Names no pins, order or hidden systems, so storing it drops those choices too. The view then
 * counts each available system as pinned and none as hidden.
 */
const SETTINGS_DEFAULT: SystemsMenuSettings = { groupByCategory: false }

/**
 * Taken from the function itself, so the tabs and the view cannot drift apart.
 */
type MenuView = ReturnType<typeof menuViewGet>
/**
 * Takes only the fields that change. A field left out keeps the value it has.
 */
type Change = (changes: Partial<SystemsMenuSettings>) => void

/** Which systems the side menu shows, and in which order. Every change takes effect at once. */
export function SystemsMenuSettingsPage() {
  const systems = useAvailableSystems()
  const { value, isLoading } = useLoaded(menuSettingsLoader)
  const [isResetting, run] = useBusyAction()
  const areSystemsKnown = useAreSystemsKnown()
  // Spreading a missing value adds nothing, so the default for grouping stands alone until
  // something is loaded.
  const settings: SystemsMenuSettings = { groupByCategory: false, ...value }

  // Resolves even when the write fails, since the failure ends in a message. That is why a change
  // may drop the promise, and why a reset counts as busy until the write is over.
  const store = (changed: SystemsMenuSettings) =>
    menuSettingsStore(changed).catch((error) => {
      toastError(`The menu could not be saved: ${ipcErrorMessage(error)}`)
    })
  // With grouping on, a change of the pins to nes alone stores both fields: the grouping as it was
  // and the new pins.
  const change: Change = (changes) => void store({ ...settings, ...changes })
  const view = menuViewGet(systems, settings)
  // Shown in three of the tabs but not bound to the one it stands in: it resets the choices of all
  // four.
  const reset = (
    <PlainButton disabled={isResetting} onClick={() => run(() => store(SETTINGS_DEFAULT))}>
      Reset to Default
    </PlainButton>
  )

  // Unknown systems are dealt with first, whatever the settings say. The spinner appears only with
  // nothing to show yet; settings already at hand stay on screen while they are loaded again.
  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader
        variant="accent"
        title="Configure Systems Menu"
        subTitle="Pin systems, order them, group them, hide them, and control the side menu"
      />
      {!areSystemsKnown ? (
        // A change stores only codes of systems that are available, so it would forget all others.
        <EmulatorsUnknown text="The menu can be changed once it is known which systems you can play." />
      ) : !value && isLoading ? (
        <Spinner isLate className="py-16" />
      ) : (
        <Tabs
          className="max-w-5xl"
          classNameBody="overflow-visible! pt-2"
          tabs={[
            { key: 'pin', label: 'Pin Systems', body: <PinTab view={view} change={change} reset={reset} /> },
            { key: 'order', label: 'Order Systems', body: <OrderTab view={view} change={change} reset={reset} /> },
            {
              key: 'group',
              label: 'Group Systems',
              body: <GroupTab view={view} change={change} isGrouped={settings.groupByCategory === true} />,
            },
            { key: 'hide', label: 'Hide Systems', body: <HideTab view={view} change={change} reset={reset} /> },
          ]}
        />
      )}
    </PageCanvas>
  )
}

interface TabProps {
  view: MenuView
  change: Change
  /**
   * A finished button that a tab only places in its head. What it does is settled by the page.
   */
  reset: ReactNode
}

/**
 * The children stand at the right of the head, where a tab puts its reset button. Heads of
 * sections within a tab pass none.
 */
function TabHead({ title, text, children }: { title: string; text: string; children?: ReactNode }) {
  return (
    <header className="mb-4 flex items-start justify-between gap-6">
      <div>
        <h2 className="font-semibold text-bright text-sm">{title}</h2>
        <p className="mt-1 text-compact text-steel">{text}</p>
      </div>
      {children}
    </header>
  )
}

/**
 * Until pins have been stored, each available system counts as pinned. Unchecking snes among nes,
 * snes and gba therefore stores nes and gba by name.
 */
function PinTab({ view, change, reset }: TabProps) {
  return (
    <>
      <TabHead
        title="Pinned Systems"
        text={'Pinned systems are shown directly in the menu. Unpinned systems are grouped under "Other".'}
      >
        {reset}
      </TabHead>
      <SystemChecks
        view={view}
        codes={view.pinnedCodes}
        onChange={(pinnedSystemCodes) => change({ pinnedSystemCodes })}
      />
    </>
  )
}

/**
 * A check means hidden here. Hidden systems must stay in this list, or they could not be unchecked
 * again.
 */
function HideTab({ view, change, reset }: TabProps) {
  return (
    <>
      <TabHead
        title="Hide Systems"
        text="Checked systems are hidden from the desktop library menu and Big Picture system strip."
      >
        {reset}
      </TabHead>
      <SystemChecks
        view={view}
        codes={view.hiddenCodes}
        onChange={(hiddenSystemCodes) => change({ hiddenSystemCodes })}
      />
    </>
  )
}

interface SystemChecksProps {
  view: MenuView
  /**
   * The checked codes: the pinned ones in one tab, the hidden ones in the other.
   */
  codes: string[]
  /**
   * Gets the complete new list and not the one code that was clicked, because a change replaces
   * the whole field.
   */
  onChange: (codes: string[]) => void
}

/**
 * Keeps no state. A box is checked while its code is among the given ones, and a click only asks
 * the tab for a new list.
 */
function SystemChecks({ view, codes, onChange }: SystemChecksProps) {
  return (
    <div className="grid grid-cols-2 gap-2 lg:grid-cols-4 2xl:grid-cols-5">
      {view.systems.map(({ code, title }) => (
        <div key={code} className="kit-card flex items-center justify-between gap-3 px-4 py-3">
          <span title={title} className="truncate text-bright text-compact">
            {title}
          </span>
          <Checkbox
            ariaLabel={title}
            variant="accent"
            checked={codes.includes(code)}
            onChange={(isOn) => onChange(withCode(codes, code, isOn))}
          />
        </div>
      ))}
    </div>
  )
}

/**
 * Both lists are stored as one flat order, the pinned systems first. A drag in one list must carry
 * the other along, or the order of the other would be lost. With a and b pinned and c and d
 * unpinned, dragging d above c stores a, b, d, c.
 */
function OrderTab({ view, change, reset }: TabProps) {
  const { pinnedOrder, othersOrder } = view
  return (
    <>
      <TabHead
        title="Customize Order"
        text="Drag and drop pinned and unpinned systems separately to control menu order."
      >
        {reset}
      </TabHead>
      <div className="grid gap-8 lg:grid-cols-2">
        <section>
          <TabHead title="Pinned" text="These appear directly in the systems menu." />
          <SortableList
            ariaLabel="Pinned"
            order={pinnedOrder}
            renderItem={(code) => code.toUpperCase()}
            onChange={(order) => change({ systemsOrderFlat: [...order, ...othersOrder] })}
          />
        </section>
        <section>
          <TabHead title="Other (Unpinned)" text={'These appear inside the expandable "Other" section.'} />
          <SortableList
            ariaLabel="Other (Unpinned)"
            order={othersOrder}
            renderItem={(code) => code.toUpperCase()}
            onChange={(order) => change({ systemsOrderFlat: [...pinnedOrder, ...order] })}
          />
        </section>
      </div>
    </>
  )
}

/**
 * Leaves out the reset, since this tab offers no button for it.
 */
interface GroupTabProps extends Omit<TabProps, 'reset'> {
  /**
   * Passed apart from the view, which knows the groups but not whether the menu uses them.
   */
  isGrouped: boolean
}

/**
 * The groups can be dragged while grouping is off, because they are derived from the pinned
 * systems either way. A maker with no pinned system is not listed.
 */
function GroupTab({ view, change, isGrouped }: GroupTabProps) {
  return (
    <div className="flex max-w-3xl flex-col gap-6">
      <SettingRow
        title="Group systems"
        text="Group pinned systems by manufacturer in the library side menu. Systems inside each group keep the order from the Order Systems tab."
        isChecked={isGrouped}
        onChange={(groupByCategory) => change({ groupByCategory })}
      />
      <section>
        <TabHead
          title="Group Order"
          text="Drag and drop manufacturers to control how groups appear in the systems menu."
        />
        <SortableList
          ariaLabel="Group Order"
          order={view.groups}
          renderItem={(group) => formatSystemGroupLabel(group).toUpperCase()}
          onChange={(groupsOrder) => change({ groupsOrder })}
        />
      </section>
    </div>
  )
}
