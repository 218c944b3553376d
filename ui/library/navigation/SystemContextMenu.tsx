import { type RefObject, useEffect, useState } from 'react'
import { JobType, SystemCodeType } from '../../../common/enumerations'
import type { JobOptions, System } from '../../../common/records'
import { toastError } from '../../kit/AppToasts'
import { useContextMenu } from '../../kit/ContextMenuProvider'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { SYSTEM_CONTEXT_MENU_OPEN, useSystemContextMenuStore } from './SystemContextMenuStore'

interface ScanEntry {
  label: string
  options?: JobOptions
}

const PC_SCANS: ScanEntry[] = [
  { label: 'Scan Steam games', options: { pcScanMode: 'steam' } },
  { label: 'Scan non-Steam games', options: { pcScanMode: 'folders' } },
]
const SCANS: ScanEntry[] = [{ label: 'Scan for new games' }]

/** The one menu for the buttons of all systems. Draws nothing itself. */
export function SystemContextMenu() {
  const menu = useContextMenu()
  const { navigate } = useHistoryNavigate()

  useEffect(() => {
    const onOpen = (event: Event) => {
      const system = useSystemContextMenuStore.getState().contextMenuSystem
      if (!system || !menu) return
      const { triggerRef } = (event as CustomEvent<{ triggerRef: RefObject<HTMLElement | null> }>).detail
      const onDone = () => {
        menu.contextMenuClose()
        useSystemContextMenuStore.getState().clearContextMenuSystem()
      }
      const onFoldersEdit = () => {
        navigate(`/settings/folders?systemCode=${encodeURIComponent(system.code)}`)
        onDone()
      }
      const rows = <SystemMenuRows system={system} onFoldersEdit={onFoldersEdit} onDone={onDone} />
      menu.contextMenuOpen(triggerRef, rows, null, { placement: 'right-start' })
    }
    window.addEventListener(SYSTEM_CONTEXT_MENU_OPEN, onOpen)
    return () => window.removeEventListener(SYSTEM_CONTEXT_MENU_OPEN, onOpen)
  }, [menu, navigate])
  return null
}

interface SystemMenuRowsProps {
  system: System
  onFoldersEdit: () => void
  onDone: () => void
}

function SystemMenuRows({ system, onFoldersEdit, onDone }: SystemMenuRowsProps) {
  const [isBusy, setIsBusy] = useState(false)
  const scan = async (options?: JobOptions) => {
    setIsBusy(true)
    try {
      await scanAndMatchAdd(system.code, options)
    } catch (error) {
      console.error('[SystemContextMenu] The scan could not be started:', error)
      toastError('Could not start the scan')
    }
    onDone()
  }
  const rows = [
    { label: 'Edit game folders', onClick: onFoldersEdit },
    ...(system.code === SystemCodeType.PC ? PC_SCANS : SCANS).map(({ label, options }) => ({
      label,
      onClick: () => scan(options),
    })),
  ]
  return (
    <div className="flex flex-col p-1">
      {rows.map(({ label, onClick }) => (
        <button
          key={label}
          type="button"
          disabled={isBusy}
          className="rounded-sm px-3 py-1.5 text-left text-compact text-primary hover:bg-elevated hover:text-bright focus-visible:outline-offset-[-2px]"
          onClick={onClick}
        >
          {label}
        </button>
      ))}
    </div>
  )
}

/** The queue runs one job at a time in this order, and refuses what it holds already. */
async function scanAndMatchAdd(systemCode: SystemCodeType, options?: JobOptions): Promise<void> {
  const job = options ? { systemCode, options } : { systemCode }
  await ipc.apiJobQueue.jobAdd({ type: JobType.SYSTEM_GAMES_SCAN, ...job })
  await ipc.apiJobQueue.jobAdd({ type: JobType.SYSTEM_GAMES_MATCH, ...job })
}
