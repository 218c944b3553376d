import { FormCheckbox } from '../choices/FormCheckbox'
import { type TableRecord, useTableData } from './TableDataContext'

/** The content of the column "selector". */
export function TableRowSelect({ row }: { row: TableRecord }) {
  const { selected, selectedUpdate } = useTableData()
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the click from the row.
    // biome-ignore lint/a11y/useKeyWithClickEvents: it only keeps the click from the row.
    <span className="flex justify-center" onClick={(event) => event.stopPropagation()}>
      <FormCheckbox
        name={`selector-${row.id}`}
        label={<span className="sr-only">Select</span>}
        variant="accent"
        checked={selected.has(row.id)}
        onChange={() => selectedUpdate([row])}
      />
    </span>
  )
}
