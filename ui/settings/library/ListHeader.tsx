import { formatNumber } from '../../kit/format/formatters'
import { PageHeader } from '../../kit/PageHeader'
import { useTableData } from '../../kit/table/TableDataContext'

interface ListHeaderProps {
  title: string
  loadingText: string
  /** What the list holds. Not asked for while nobody knows. */
  textGet: (count: string, isOne: boolean) => string
}

/** The title of a page with a list, and how much is in it. A list that could not be loaded has no count. */
export function ListHeader({ title, loadingText, textGet }: ListHeaderProps) {
  const { loading, hasError, total } = useTableData()
  const text = loading ? loadingText : hasError ? undefined : textGet(formatNumber(total), total === 1)
  return <PageHeader variant="accent" title={title} subTitle={text ?? '\u00a0'} />
}
