import { isRecord } from '../../../common/isRecord'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { EmulatorsUnknown } from '../../emulators/EmulatorsUnknown'
import { byCharacterCodes } from '../../kit/format/byCharacterCodes'
import { formatNumber } from '../../kit/format/formatters'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { CodeChip } from '../../kit/table/cells'
import { DataTable } from '../../kit/table/DataTable'
import { TABLE_QUERY_DEFAULT, type TableColumn } from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import { answerWithin } from '../../state/loader/answerWithin'
import { useAvailableSystems } from '../../state/systems/SystemsStore'
import { useAreSystemsKnown } from '../../state/systems/useAreSystemsKnown'
import { type AssetCoverageRow, assetCoverageRows, type Coverage, coveragePercent } from './assetCoverage'
import { ListHeader } from './ListHeader'

const QUERY = { ...TABLE_QUERY_DEFAULT, limit: 1000 }
const STATS_FAILED = 'Failed to fetch compatibility stats'

const coverageColumn = (id: keyof AssetCoverageRow, label: string): TableColumn<AssetCoverageRow> => ({
  id,
  label,
  width: 'auto',
  cell: (row) => <CoverageBar {...(row[id] as Coverage)} />,
})

const COLUMNS: TableColumn<AssetCoverageRow>[] = [
  { id: 'systemCode', label: 'System', width: '130px', cell: ({ systemCode }) => <CodeChip>{systemCode}</CodeChip> },
  {
    id: 'games',
    label: 'Games',
    width: '90px',
    cell: ({ games }) => <span className="font-bold text-bright tabular-nums">{formatNumber(games)}</span>,
  },
  coverageColumn('embeddings', 'Recommendations'),
  coverageColumn('covers', 'Upscaled covers'),
  coverageColumn('trailers', 'Video trailers'),
  coverageColumn('albums', 'Soundtracks'),
]

/** What the service has beside the games themselves, for the systems that the player can play. */
export function CloudAssetsPage() {
  const systems = useAvailableSystems()
  const codes = systems.map(({ code }) => code as string).sort(byCharacterCodes)
  if (!useAreSystemsKnown())
    return (
      <PageCanvas settingsCanvas bleedRight>
        <PageHeader variant="accent" title="Cloud Assets" subTitle={'\u00a0'} />
        <EmulatorsUnknown text="The coverage is shown for the systems that you can play." />
      </PageCanvas>
    )
  return (
    <PageCanvas settingsCanvas bleedRight containScrollInChildren skipCanvasBottomPadding className="pb-4">
      {/* Made anew when an emulator brings another system. */}
      <TableDataProvider
        key={codes.join()}
        fetchData={() => coverageFetch(codes)}
        defaultQuery={QUERY}
        defaultColumns={COLUMNS}
      >
        <ListHeader
          title="Cloud Assets"
          loadingText="Loading platform asset coverage…"
          textGet={(count, isOne) =>
            count === '0'
              ? 'Install at least one emulator to see asset coverage for your systems'
              : `Coverage for ${count} system${isOne ? '' : 's'} with installed emulators`
          }
        />
        <DataTable showPageSize={false} showPagination={false} />
      </TableDataProvider>
    </PageCanvas>
  )
}

async function coverageFetch(codes: string[]) {
  if (codes.length === 0) return { data: [], total: 0 }
  const stats = serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.statsCompatibilityGet()), STATS_FAILED)
  if (!isRecord(stats)) throw new Error(STATS_FAILED)
  const data = assetCoverageRows(codes, stats)
  return { data, total: data.length }
}

function CoverageBar(coverage: Coverage) {
  const percent = coveragePercent(coverage)
  if (percent === null) return '—'
  const tone = percent >= 80 ? 'bg-emerald-500' : percent >= 40 ? 'bg-amber-500' : 'bg-red-500'
  return (
    <span className="flex items-center gap-2">
      <span className="h-1.5 min-w-0 flex-1 overflow-hidden rounded-full bg-elevated">
        <span className={`block h-full rounded-full ${tone}`} style={{ width: `${Math.min(100, percent)}%` }} />
      </span>
      <span className="w-12 text-right text-xs tabular-nums">{percent}%</span>
    </span>
  )
}
