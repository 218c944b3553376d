/*
 * Lists two kinds of cloud saves in one table: the files that games have saved, and PCSX2 memory
 * cards. Both are fetched together, brought into one row shape, merged by time and only then cut
 * into pages. The scan operation sits in the same table provider, so it can refresh the rows once
 * the scan is done.
 */
import type { UserFileSavesQuery } from '../../../common/channel/saves'
import { countText } from '../../../common/countText'
import { SystemCodeType } from '../../../common/enumerations'
import type { LaunchEmulator, UserEmulatorSave, UserFileSave } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { DataTable } from '../../kit/table/DataTable'
import { type TableColumn, type TableFilter, type TableQuery, useTableData } from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import { TableOperationBar } from '../../kit/table/TableOperationBar'
import { useUserEmulators } from '../../state/emulators/UserEmulatorStore'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { searchFilter, searchText, useSystemFilter } from '../systemFilter'
import { useSaveScanStore } from './SaveScanStore'
import { GAME_COLUMNS, ORIGIN_COLUMNS } from './saveColumns'
import { newestFirst } from './saveStateGroups'

/**
 * The common shape of both kinds. `fileRow` and `cardRow` make it, and the columns read nothing
 * else.
 */
interface SaveFileRow {
  id: string
  kind: 'file' | 'emulator'
  systemCode: string
  gameTitle: string
  fileName: string | null
  slotLabel: string
  computerName: string
  createdAt: string
}

/**
 * Asked for in each of the two requests. Saves beyond it appear neither in the rows nor in the
 * total.
 */
const SAVES_LIMIT = 4000

const QUERY: TableQuery = {
  page: 1,
  limit: 50,
  order: [{ column: 'userFileSave.createdAt', direction: 'DESC' }],
  systemCode: null,
  search: '',
}

const SEARCH: TableFilter = searchFilter({
  id: 'search',
  label: 'Search',
  placeholder: 'Game title or save file name…',
  ariaLabel: 'Search cloud save files',
})

const COLUMNS: TableColumn<SaveFileRow>[] = [
  {
    id: 'kind',
    label: 'Type',
    width: '110px',
    // The colour sets memory cards apart from the far more usual text of the other rows.
    cell: ({ kind }) => (
      <span className={kind === 'emulator' ? 'text-amber-400' : ''}>
        {kind === 'emulator' ? 'Memcard' : 'Game save'}
      </span>
    ),
  },
  ...GAME_COLUMNS,
  { id: 'slotLabel', label: 'Slot', width: '72px' },
  ...ORIGIN_COLUMNS,
]

/** What games themselves have saved, and the memory cards of PCSX2. */
export function SaveFilesTab() {
  const systemFilter = useSystemFilter()
  const userEmulators = useUserEmulators()
  return (
    <TableDataProvider
      fetchData={(query) => rowsFetch(query, userEmulators)}
      defaultQuery={QUERY}
      defaultColumns={COLUMNS}
      defaultColumnsFilters={[systemFilter, SEARCH]}
    >
      <DataTable showPageSize={false} buttonPrimary={<SaveScanOperation />} />
    </TableDataProvider>
  )
}

function SaveScanOperation() {
  const { refresh } = useTableData()
  const { isScanning, scanNow } = useSaveScanStore()
  const scan = async () => {
    try {
      const { fileMatches, emulatorMatches, failures, emulatorsUnknown } = await scanNow()
      if (failures > 0) toastError(`${countText(failures, 'save')} could not be sent`)
      if (emulatorsUnknown.length > 0) toastError(unknownText(emulatorsUnknown))
      // A partly failed scan can show both kinds of toast. One failure with three matches reports
      // the failure and the three; one failure without a match reports only the failure. A scan
      // that finds nothing and fails nowhere still counts as completed.
      if (failures + emulatorsUnknown.length === 0 || fileMatches + emulatorMatches > 0)
        toastSuccess(
          `Save scan completed (${countText(fileMatches, 'game save')}, ${countText(emulatorMatches, 'memcard')}).`,
        )
      // Runs after partial failures too, since other saves may have reached the cloud.
      await refresh()
    } catch (error) {
      toastError(ipcErrorMessage(error, 'Save scan failed'))
    }
  }
  return (
    <TableOperationBar
      operationOptions={[{ value: 'scanSaves', label: 'Scan saves now' }]}
      executeWithoutSelection={['scanSaves']}
      isLoading={isScanning}
      onExecuteOperation={scan}
    />
  )
}

/**
 * Joins all names into one message, with the pronoun to fit: "it" for one emulator, "them" for
 * several.
 */
function unknownText(emulators: string[]): string {
  const them = emulators.length > 1 ? 'them' : 'it'
  return `The saves of ${emulators.join(', ')} were left out: Vantor does not know ${them} on this computer yet. Start ${them} once, and allow it when Vantor asks.`
}

const titleOf = ({ emulator, path }: LaunchEmulator) => emulator?.title || path || 'PCSX2'

/**
 * Builds one page of the table. A page can hold rows of both kinds, so neither service can do the
 * paging: both lists are loaded from their first page and cut here.
 */
async function rowsFetch({ page, limit, order, ...filters }: TableQuery, userEmulators: LaunchEmulator[]) {
  // Null and the empty string both mean no filter, and become undefined.
  const systemCode = (filters.systemCode || undefined) as SystemCodeType | undefined
  const search = searchText(filters.search)
  const query: UserFileSavesQuery = { page: 1, limit: SAVES_LIMIT, order, systemCode, search, groupByGameId: true }
  // The requests run side by side, and if either rejects, the whole fetch does.
  const [files, cards] = await answerWithin(
    Promise.all([
      ipc.apiUserFileSaves.userFileSavesGet(query),
      ipc.apiUserEmulatorSaves.userEmulatorSavesGet({
        page: 1,
        limit: SAVES_LIMIT,
        order: [{ column: 'userEmulatorSave.createdAt', direction: 'DESC' }],
      }),
    ]),
  )
  // Maps the id of each PCSX2 install to its title. It names the cards, and also decides which of
  // them are listed: a card whose install is not in it is dropped.
  const pcsx2 = new Map(
    userEmulators
      .filter(({ emulator }) => emulator?.path?.toLowerCase() === 'pcsx2')
      .map((install) => [install.id, titleOf(install)]),
  )
  // The card request carries no filters, so they are applied here. Any system other than PS2
  // removes every card. The line break between file name and title keeps a search from matching
  // across the two.
  const isCardWanted = ({ fileName, gameTitle }: SaveFileRow) =>
    (!systemCode || systemCode === SystemCodeType.PS2) &&
    (!search || `${fileName}\n${gameTitle}`.toLowerCase().includes(search.toLowerCase()))
  // A failure in one list fails the whole table, so half a result never passes for a full one.
  const rows = [
    ...apiListOrThrow(files, 'The save files could not be loaded.').map(fileRow),
    ...apiListOrThrow(cards, 'The memory cards could not be loaded.')
      .flatMap((card) => (pcsx2.has(card.userEmulatorId) ? cardRow(card, pcsx2.get(card.userEmulatorId)!) : []))
      .filter(isCardWanted),
  ].sort(newestFirst)
  // Page 2 with a limit of 50 takes rows 50 to 99. The total is counted before the cut, as the
  // pager needs it.
  return { data: rows.slice((page - 1) * limit, page * limit), total: rows.length }
}

/**
 * The prefix keeps ids apart, as both kinds share one table: a file 7 becomes `f-7`, a card 7
 * becomes `e-7`. The title falls back from the linked game to the player's own entry, then to the
 * file's game.
 */
const fileRow = ({ id, slot, userGame, userFile, ...save }: UserFileSave): SaveFileRow => ({
  ...save,
  id: `f-${id}`,
  kind: 'file',
  gameTitle: userGame?.game?.title || userGame?.title || userFile?.game?.title || '',
  slotLabel: String(slot),
})

/**
 * Card slots count from 0 but are shown from 1, so slot 0 reads "1". File slots are shown
 * unchanged.
 */
const cardRow = ({ id, slot, ...save }: UserEmulatorSave, gameTitle: string): SaveFileRow => ({
  ...save,
  id: `e-${id}`,
  kind: 'emulator',
  systemCode: SystemCodeType.PS2,
  gameTitle,
  slotLabel: String(slot + 1),
})
