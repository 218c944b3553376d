// Every component of the kit in its states, for looking at while changing it: npx vite, then /gallery.html.
// No part of the program: only index.html is built.
import './styles/main.css'
import { Gamepad2, Heart, Play, Settings, Trash2 } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { FormProvider, useForm } from 'react-hook-form'
import { BrowserRouter } from 'react-router'
import { ChallengeStages } from './gallery/ChallengeStages'
import { Group } from './gallery/Group'
import { Cards, CoverGridDemo, Petals, Shelves, SmallParts } from './gallery/LibraryGroups'
import { Scales } from './gallery/Scales'
import { TrackerDrawings } from './gallery/TrackerDrawings'
import { GamepadProvider } from './input/GamepadProvider'
import { type ControllerVendor, gamepadButtonLabels } from './input/gamepadProfiles'
import { GamepadButton } from './input/inputConfig'
import { useFocusSteering } from './input/useFocusSteering'
import { ActionCard } from './kit/ActionCard'
import { AlertBox, type AlertType } from './kit/AlertBox'
import { AppToastHost, toastError, toastSuccess } from './kit/AppToasts'
import { BackButton } from './kit/buttons/BackButton'
import * as Kit from './kit/ComponentKit'
import { ContextMenuProvider, useContextMenu } from './kit/ContextMenuProvider'
import { ButtonHint } from './kit/hints/ButtonHint'
import { Modal } from './kit/Modal'
import { ModalPanel } from './kit/ModalPanel'
import { PageCanvas } from './kit/PageCanvas'
import { PageHeader } from './kit/PageHeader'
import { Divider, ProgressBar } from './kit/ProgressBar'
import { Spinner } from './kit/Spinner'
import { softwareGraphicsMark } from './kit/softwareGraphics'
import { Tabs } from './kit/Tabs'
import { TitledPanel } from './kit/TitledPanel'
import { Tooltip } from './kit/Tooltip'
import { DataTable } from './kit/table/DataTable'
import { TABLE_QUERY_DEFAULT, type TableColumn, type TableFilter, type TableQuery } from './kit/table/TableDataContext'
import { TableDataProvider } from './kit/table/TableDataProvider'
import { TableOperationBar } from './kit/table/TableOperationBar'
import { TableRowSelect } from './kit/table/TableRowSelect'
import { parseColor, THEME_TOKENS } from './kit/themeTokens'
import { VerticalTabs } from './kit/VerticalTabs'

/**
 * The value is the label in lower case, so 'Game Boy' gives 'game boy'. The order matters: Choices
 * picks its defaults by position, and the long third label is one of them.
 */
const systems = ['Arcade', 'Game Boy', 'Home computer with a very long name', 'Handheld', 'Console'].map((label) => ({
  value: label.toLowerCase(),
  label,
}))

function Buttons() {
  return (
    <Group title="Buttons">
      <Kit.Button>Sign in</Kit.Button>
      <Kit.Button loading>Sign in</Kit.Button>
      <Kit.Button loading loadingMode="progress">
        Downloading 42%
      </Kit.Button>
      <Kit.Button disabled>Sign in</Kit.Button>
      <Kit.SecondaryButton>Close</Kit.SecondaryButton>
      <Kit.DangerButton>Delete</Kit.DangerButton>
      <div className="flex gap-2">
        <Kit.ActionButton>
          <Play size={16} /> Play
        </Kit.ActionButton>
        <Kit.ActionButton disabled>
          <Play size={16} /> Play
        </Kit.ActionButton>
      </div>
      <div className="flex items-center gap-2">
        <Kit.PlainButton>Upload</Kit.PlainButton>
        <Kit.PlainButton disabled>Upload</Kit.PlainButton>
        <Kit.PlainButton size="small">Add folder</Kit.PlainButton>
      </div>
    </Group>
  )
}

/**
 * The field named 'failed' is the one that Gallery validates after mounting, so a new name here
 * has to be used there as well, or the error look is lost.
 */
function Fields() {
  const [search, setSearch] = useState('Metroid')
  return (
    <Group title="Fields">
      <Kit.SearchField label="Search for a game" value={search} onValueChange={setSearch} onSearch={() => undefined} />
      <Kit.FormTextInput name="title" label="Title" placeholder="A game's title" />
      <Kit.FormTextInput name="failed" label="Display name" required />
      <Kit.FormTextInput name="password" label="Password" type="password" defaultValue="secret" />
      <Kit.InputTextConfig label="Not now" disabled defaultValue="/home/player/roms" />
      <Kit.PathPickerField name="path" label="ROMs folder" browseMode="folder" />
      <Kit.CodeTextArea rows={3} readOnly value={'[video]\nscale = 3'} />
    </Group>
  )
}

/**
 * Defaults are the option objects themselves, not their value strings. The names differ even where
 * the labels are the same, 'core' and 'core2', because fields of one form with the same name would
 * share a value.
 */
function Choices() {
  return (
    <Group title="Choices">
      <Kit.FormSelect name="core" label="Core" variant="filter" options={systems} defaultValue={systems[2]} />
      <Kit.FormSelect name="core2" label="Core" options={systems} />
      <div className="flex items-end gap-2">
        <Kit.TableSelect name="system" label="System" options={systems} isAbleSearch fieldLayout />
        <Kit.TableSelect name="kind" label="Kind" options={systems} defaultValue={systems[1]} className="w-28" />
      </div>
      <Kit.TableMultiSelect name="tags" label="Systems" options={systems} defaultValue={systems.slice(0, 4)} />
      <Kit.TableSearchField name="search" label="Search" placeholder="Title or file" />
      <div className="flex flex-wrap gap-4">
        <Kit.FormCheckbox name="a" variant="accent" label="Hidden" defaultChecked />
        <Kit.FormCheckbox name="b" variant="accent" label="Favourite" />
        <Kit.FormCheckbox name="c" label="Plain" defaultChecked />
        <Kit.FormCheckbox name="d" variant="accent" disabled />
      </div>
      <div className="flex gap-4">
        <Kit.SettingSwitch defaultChecked onUpdate={() => undefined} />
        <Kit.SettingSwitch defaultChecked={false} onUpdate={() => undefined} />
      </div>
    </Group>
  )
}

function Feedback() {
  // Drives the first bar, its percentage text and the slider together, so the slider can run the
  // bar from 0 to 100.
  const [value, setValue] = useState(42)
  return (
    <Group title="Feedback">
      {(['success', 'error', 'warning', 'info'] as AlertType[]).map((type) => (
        <AlertBox key={type} type={type} title={`A notice of type ${type}`} message="And what the player can do now." />
      ))}
      <AlertBox type="info" title="A title alone" />
      <ProgressBar value={value} labelRow={{ left: 'Scanning files', right: `${value}%` }} />
      <ProgressBar label="A thin one" value={70} size="xs" />
      <Kit.RangeSlider min={0} max={100} step={1} value={value} onChange={setValue} ariaLabel="Progress" />
      <Divider>A divider</Divider>
      <Spinner />
    </Group>
  )
}

function Steps() {
  return (
    <Group title="Steps">
      <TitledPanel title="One step of several" subtitle="And what it is for.">
        <ActionCard
          title="What is asked for"
          icon={<Settings size={22} />}
          body="How it is given."
          footer="/home/player/games"
          actionLabel="Choose"
          onActionClick={() => undefined}
        />
      </TitledPanel>
      <BackButton onClick={() => undefined} />
      <BackButton disabled label="Not now" onClick={() => undefined} />
    </Group>
  )
}

/**
 * Of the theme tokens it takes positions 6 to 8, and at === 1 shows the palette for the middle
 * one, position 7. The menu button hands over its ref and the content to show; without a menu
 * context, ?. makes the press do nothing.
 */
function Floating() {
  // One value instead of two flags, so the dialog and the sheet can't be open together; 'none'
  // closes whichever is open.
  const [isOpen, setIsOpen] = useState<'none' | 'box' | 'sheet'>('none')
  const menu = useContextMenu()
  const triggerRef = useRef<HTMLButtonElement>(null)
  const close = () => setIsOpen('none')
  return (
    <Group title="Floating and colours">
      <div className="flex flex-wrap gap-2">
        <Kit.PlainButton onClick={() => setIsOpen('box')}>Dialog</Kit.PlainButton>
        <Kit.PlainButton onClick={() => setIsOpen('sheet')}>Sheet</Kit.PlainButton>
        <Kit.PlainButton onClick={() => toastSuccess('The game was added.')}>Toast</Kit.PlainButton>
        <Kit.PlainButton onClick={() => toastError('The file could not be read.')}>Error</Kit.PlainButton>
        <Tooltip label="Add to favourites">
          <Heart size={20} />
        </Tooltip>
        <button
          ref={triggerRef}
          type="button"
          onClick={() => menu?.contextMenuOpen(triggerRef, <div className="p-3">A menu</div>)}
        >
          Menu
        </button>
      </div>
      <div className="w-48">
        {THEME_TOKENS.slice(6, 9).map((token, at) => (
          <Kit.ThemeColorField
            key={token.name}
            token={token}
            currentRgb={parseColor(token.value)}
            showColorPalette={at === 1}
            onChange={() => undefined}
          />
        ))}
      </div>
      <Modal isOpen={isOpen === 'box'} closeModal={close}>
        <div className="flex w-96 flex-col gap-4 p-6">
          <PageHeader title="Delete the save?" subTitle="It cannot be brought back." compact />
          <Kit.DangerButton onClick={close}>Delete</Kit.DangerButton>
        </div>
      </Modal>
      <Modal isOpen={isOpen === 'sheet'} closeModal={close} fillWindow>
        <ModalPanel label="Edit game" title="A game of our own" meta="roms/own.nes" onClose={close}>
          <VerticalTabs
            tabs={['Details', 'Artwork', 'Files'].map((title) => ({
              id: title,
              title,
              anchor: title,
              body: <p className="p-6">{title}</p>,
            }))}
          />
        </ModalPanel>
      </Modal>
    </Group>
  )
}

/**
 * A stands for two actions, Select and Load, so the key in Hints joins button and label. The const
 * assertion keeps 'select' and 'back' as literals instead of plain strings.
 */
const demoHints = [
  { button: GamepadButton.A, keyboardLabel: 'Enter', label: 'Select', variant: 'select' },
  { button: GamepadButton.B, keyboardLabel: 'Bksp', label: 'Back', variant: 'back' },
  { button: GamepadButton.A, keyboardLabel: 'Enter', label: 'Load' },
  { button: GamepadButton.X, keyboardLabel: 'X', label: 'Sort' },
  { button: GamepadButton.START, keyboardLabel: 'M', label: 'Menu' },
] as const

function Hints() {
  // null is the keyboard: isGamepad is then false, no vendor is passed, and the labels are looked
  // up under 'generic'.
  const rows: (ControllerVendor | null)[] = [null, 'xbox', 'playstation', 'steamdeck']
  return (
    <Group title="Hints: keyboard, Xbox, PlayStation, Steam Deck" className="w-[520px]">
      {rows.map((vendor) => (
        <div key={vendor} className="flex gap-5">
          {demoHints.map(({ button, ...hint }) => (
            <ButtonHint
              key={`${button} ${hint.label}`}
              {...hint}
              isGamepad={vendor !== null}
              controllerVendor={vendor ?? undefined}
              gamepadLabel={gamepadButtonLabels(vendor ?? 'generic')[button] ?? ''}
              onClick={hint.label === 'Menu' ? () => toastSuccess('Pressed') : undefined}
            />
          ))}
        </div>
      ))}
    </Group>
  )
}

interface DemoFile {
  id: number
  /**
   * Holds the label of a system, not its lower-case value. The filter options use the label too,
   * so the two compare equal.
   */
  system: string
  /**
   * A whole number from 0 to 100. The percent sign is added by the column's cell, so sorting
   * compares numbers.
   */
  match: number
  title: string
  path: string
}

/**
 * Made from the position alone and built once, so each load gives the same records and a sort or
 * filter can be checked by eye.
 */
const demoFiles = Array.from({ length: 10_000 }, (_, at): DemoFile => {
  // The remainder runs through the five systems in turn: position 7 gives 7 % 5 = 2, the home
  // computer.
  const { label: system, value } = systems[at % systems.length]!
  const title = `Game number ${at + 1}`
  // For match, steps of 37 modulo 101 mix the values: positions 0 to 3 give 0, 37, 74 and 10. As
  // 101 is a prime, 101 neighbouring records have 101 different values before they repeat.
  return { id: at + 1, system, match: (at * 37) % 101, title, path: `/home/player/roms/${value}/${title}.zip` }
})

/**
 * The id of a sortable column must be a key of DemoFile, because demoFetch reads that field.
 * 'selector' is none, so it has no sortType.
 */
const demoColumns: TableColumn<DemoFile>[] = [
  { id: 'selector', label: '', width: '46px', align: 'center', cell: (file) => <TableRowSelect row={file} /> },
  { id: 'system', label: 'System', width: '180px', sortType: 'string' },
  { id: 'match', label: 'Match', width: '90px', sortType: 'string', align: 'right', cell: (file) => `${file.match}%` },
  { id: 'title', label: 'Matched game', width: 'auto', sortType: 'string' },
  { id: 'path', label: 'File', width: 'auto', className: 'font-mono text-xs' },
]

/**
 * The ids are the names under which demoFetch reads the choices from the query. 'Any system' has
 * the value null, which demoFetch takes as no restriction. The other options use the label as
 * value; the lower-case values would match no row.
 */
const demoFilters: TableFilter[] = [
  {
    id: 'system',
    label: 'System',
    type: 'select',
    options: [{ value: null, label: 'Any system' }, ...systems.map(({ label }) => ({ value: label, label }))],
    fieldLayout: true,
    isAbleSearch: true,
    className: 'w-50',
  },
  {
    id: 'search',
    label: 'Search title',
    type: 'searchBar',
    placeholder: 'Search by title or filename…',
    fieldLayout: true,
    className: 'min-w-50 flex-1',
  },
]

/** `count` records, sorted and filtered as the service does it. */
const demoFetch =
  (count: number) =>
  async ({ page, limit, order, system, search }: TableQuery) => {
    // slice copies, so the sort below, which works in place, leaves demoFiles in its order for the
    // other tables. The cut to count comes before the filter: of 1234 records, one system leaves
    // at most 247.
    const files = demoFiles
      .slice(0, count)
      .filter((file) => (!system || file.system === system) && file.title.includes(String(search ?? '')))
    // Sorts by the last column first. Array sorting is stable, so each pass keeps the earlier
    // order among equals, and the first column counts most. With system before match, rows are
    // sorted by match, then by system, and stay ordered by match within a system. toReversed
    // copies, so the query's own array is left alone.
    for (const { column, direction } of order.toReversed()) {
      const sign = direction === 'ASC' ? 1 : -1
      const key = column as keyof DemoFile
      // Ascending, 9 against 10 gives -1 and 9 goes first; descending, sign is -1 and the result 1
      // puts it last. Equal values must give 0, or a pass would destroy the order left by the one
      // before.
      files.sort((one, other) => (one[key] < other[key] ? -sign : one[key] > other[key] ? sign : 0))
    }
    // Pages count from 1: page 25 with a limit of 50 cuts from 1200 to 1250, and of 1234 records
    // returns the last 34. A page past the end gives an empty list. total counts the filtered
    // records before the cut, not those on the page.
    return { data: files.slice((page - 1) * limit, page * limit), total: files.length }
  }

/**
 * Each entry brings its table into one state through fetchData; the last promise never settles, so
 * that table goes on waiting. The functions are made once here and not during a render, so Tables
 * passes the same ones each time.
 */
const demoTables = [
  { title: 'Table: pages', fetchData: demoFetch(1234) },
  { title: 'Table: 10,000 rows', fetchData: demoFetch(10_000), limit: 10_000 },
  { title: 'Table: nothing', fetchData: demoFetch(0) },
  { title: 'Table: failed', fetchData: () => Promise.reject(new Error('The list could not be read.')) },
  { title: 'Table: loading', fetchData: () => new Promise<never>(() => undefined) },
]

/**
 * A table without a limit of its own gets 50, and 50 is also what turns the pagination on, so the
 * 10,000 rows come as one page without it. The title is more than a heading: it is the key and the
 * data-demo mark, and 'Table: pages' gets the operation bar by its name.
 */
function Tables() {
  return demoTables.map(({ title, fetchData, limit = 50 }) => (
    <Group key={title} title={title} className="w-full">
      <div className="flex h-[600px] flex-col" data-demo={title}>
        <TableDataProvider
          fetchData={fetchData}
          defaultColumns={demoColumns}
          defaultColumnsFilters={demoFilters}
          defaultQuery={{ ...TABLE_QUERY_DEFAULT, limit }}
        >
          <DataTable
            showPagination={limit === 50}
            expandable
            expandOutsideTable
            expandedContent={({ data }) => <p className="p-6">{(data as DemoFile).title}</p>}
            buttonPrimary={
              title === 'Table: pages' && (
                <TableOperationBar
                  operationOptions={[{ value: 'hide', label: 'Hide games' }]}
                  onExecuteOperation={() => toastSuccess('Done')}
                />
              )
            }
          />
        </TableDataProvider>
      </div>
    </Group>
  ))
}

function Gallery() {
  const form = useForm()
  useFocusSteering()
  // The error look of the field 'failed' has to be asked for, since nobody has typed or submitted
  // anything yet. The effect runs after the fields have rendered. void drops the promise of
  // trigger, because React expects an effect to return nothing or a cleanup function.
  useEffect(() => void form.trigger('failed'), [form])
  return (
    <FormProvider {...form}>
      <div className="flex h-screen flex-col p-6">
        <PageHeader variant="accent" title="Component kit" description="Everything that the screens are made of" />
        <PageHeader
          title="Emulators"
          description="3 installed"
          subTitle="The default look"
          icon={<Gamepad2 size={20} />}
        />
        <Tabs
          tabs={[
            { key: 'all', label: 'All', icon: Settings, badge: <span className="text-micro">12</span> },
            { key: 'saves', label: 'Saves' },
            { key: 'delete', label: 'Delete', icon: Trash2, tone: 'danger' },
          ]}
          tabsTrailing={<span>On the right</span>}
          className="mb-4"
        />
        <PageCanvas className="flex-1">
          <div className="flex flex-wrap gap-8">
            <Buttons />
            <Fields />
            <Choices />
            <Feedback />
            <Steps />
            <Floating />
            <Hints />
            <Cards />
            <Shelves />
            <TrackerDrawings />
            <CoverGridDemo />
            <SmallParts />
            <ChallengeStages />
            <Petals />
            <Scales />
            <Tables />
          </div>
        </PageCanvas>
      </div>
    </FormProvider>
  )
}

// The gallery runs in a plain browser, without a core.
Object.assign(window, { ipc: { platform: 'linux' } })

// Runs after window.ipc has been set and before the first render.
softwareGraphicsMark()

// Gallery sits inside the providers because the hooks in its groups look for their context above
// themselves. The toast host is a sibling of Gallery, so it stays outside the page's own layout.
// The page must have an element with the id 'root'.
createRoot(document.getElementById('root')!).render(
  <BrowserRouter>
    <GamepadProvider>
      <ContextMenuProvider>
        <Gallery />
        <AppToastHost />
      </ContextMenuProvider>
    </GamepadProvider>
  </BrowserRouter>,
)
