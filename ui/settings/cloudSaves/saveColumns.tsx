/*
 * Holds the table columns that the lists of save states and save files have in common. They come
 * as two groups, so that each list can put its own column, slot or number of states, between them.
 */
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { CodeChip, CutFileName, CutText } from '../../kit/table/cells'
import type { TableColumn } from '../../kit/table/TableDataContext'

/**
 * The least a row must have to use these columns. Both lists' row types have these fields and add
 * their own.
 */
interface SaveRow {
  id: string
  systemCode: string
  gameTitle: string
  fileName: string | null
  computerName: string
  createdAt: string
}

/**
 * Reads the service's time as UTC and writes it in the computer's time zone and format.
 */
export const localTime = (time: string): string => utcTimeRead(time).toLocaleString()

export const GAME_COLUMNS: TableColumn<SaveRow>[] = [
  { id: 'systemCode', label: 'System', width: '100px', cell: ({ systemCode }) => <CodeChip>{systemCode}</CodeChip> },
  {
    id: 'gameTitle',
    label: 'Game',
    width: 'auto',
    cell: ({ gameTitle }) => <CutText text={gameTitle} className="text-bright" />,
  },
  {
    id: 'fileName',
    label: 'Save file',
    // The end of a name, which tells the slot, always has room.
    width: 'max(15rem, 22vw)',
    cell: ({ fileName }) => <CutFileName text={fileName} className="font-mono text-xs" />,
  },
]

export const ORIGIN_COLUMNS: TableColumn<SaveRow>[] = [
  { id: 'computerName', label: 'Origin', width: '140px', cell: ({ computerName }) => <CutText text={computerName} /> },
  { id: 'createdAt', label: 'Created', width: '210px', cell: ({ createdAt }) => localTime(createdAt) },
]
