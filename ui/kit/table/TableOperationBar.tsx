import { useState } from 'react'
import { Button } from '../buttons/Button'
import type { SelectOption } from '../choices/SelectOption'
import { TableSelect } from '../choices/TableSelect'
import { useTableData } from './TableDataContext'

interface TableOperationBarProps {
  operationOptions: SelectOption[]
  /** Must read the selection before its first `await`: it is emptied right afterwards. */
  onExecuteOperation: (operation: string | number) => void
  isLoading?: boolean
  /** For an operation without a label. */
  executeButtonLabel?: string
  /** Operations that need no selected record. */
  executeWithoutSelection?: string[]
}

const OPERATION_NONE: SelectOption = { value: '', label: '-' }

/** Does something with every selected record. */
export function TableOperationBar({
  operationOptions,
  onExecuteOperation,
  isLoading = false,
  executeButtonLabel = 'Execute',
  executeWithoutSelection = [],
}: TableOperationBarProps) {
  const { selected, clearSelection } = useTableData()
  const [operation, setOperation] = useState(operationOptions[0] ?? OPERATION_NONE)
  const operationText = String(operation.value ?? '')
  const isReady = operationText !== '' && (selected.size > 0 || executeWithoutSelection.includes(operationText))

  const execute = () => {
    // Later, so that the operation has read the selection, also when it fails at once.
    setTimeout(clearSelection, 0)
    onExecuteOperation(operation.value ?? '')
  }

  return (
    <div className="flex items-end gap-2">
      <TableSelect
        name="operation"
        label="Operation"
        options={operationOptions}
        defaultValue={operation}
        skipQueryUpdate
        fieldLayout
        className="w-52 min-w-44"
        onChange={setOperation}
      />
      <Button className="h-[38px] w-auto min-w-34" disabled={!isReady} loading={isLoading} onClick={execute}>
        {operation.label || executeButtonLabel}
      </Button>
    </div>
  )
}
