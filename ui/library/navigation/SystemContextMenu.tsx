/*
 * Waits on the window for the event that a system's menu button sends, then opens one shared
 * context menu beside that button. The system comes from the store and the button's ref from the
 * event. The rows either lead to the folder settings or queue a scan, and both end by closing the
 * menu and clearing the store.
 */
import { type RefObject, useEffect, useState } from 'react'
import { SystemCodeType } from '../../../common/enumerations'
import type { Job, JobOptions, System } from '../../../common/records'
import { toastError } from '../../kit/AppToasts'
import { useContextMenu } from '../../kit/ContextMenuProvider'
import { MenuRows } from '../../kit/menu/MenuRows'
import { SCAN_JOBS } from '../../state/jobs/scanJobs'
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
/**
 * The single entry has no options, so its jobs are queued without any.
 */
const SCANS: ScanEntry[] = [{ label: 'Scan for new games' }]

/** Opens the context menu of whichever system's button was pressed. Renders nothing itself. */
export function SystemContextMenu() {
  const menu = useContextMenu()
  const { navigate } = useHistoryNavigate()

  // The listener is replaced when `menu` or `navigate` changes, so it does not call outdated ones,
  // and is removed on unmount.
  useEffect(() => {
    const onOpen = (event: Event) => {
      // Read at the moment of the event instead of through the hook, so the component need not
      // render again first. The button has stored the system before it sends the event.
      const system = useSystemContextMenuStore.getState().contextMenuSystem
      if (!system || !menu) return
      const { triggerRef } = (event as CustomEvent<{ triggerRef: RefObject<HTMLElement | null> }>).detail
      // The menu closes first, then the system is cleared, so a later event without a newly stored
      // system opens nothing.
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
  // Lives in the rows themselves, because the element is handed to the menu just once, when it
  // opens. Their own state lets them turn disabled while a scan is being queued.
  const [isBusy, setIsBusy] = useState(false)
  const scan = async (options?: JobOptions) => {
    setIsBusy(true)
    try {
      await scanAndMatchAdd(system.code, options)
    } catch (error) {
      console.error('[SystemContextMenu] The scan could not be started:', error)
      toastError('Could not start the scan')
    }
    // Reached after a failure too: the menu closes either way, and the toast tells what went
    // wrong.
    onDone()
  }
  const scans = system.code === SystemCodeType.PC ? PC_SCANS : SCANS
  return (
    <MenuRows
      rows={[
        { label: 'Edit game folders', onSelect: onFoldersEdit, isDisabled: isBusy },
        ...scans.map(({ label, options }) => ({ label, onSelect: () => scan(options), isDisabled: isBusy })),
      ]}
    />
  )
}

/** While one run is under way, however far it is, there is no second one: it would scan without matching. */
async function scanAndMatchAdd(systemCode: SystemCodeType, options?: JobOptions): Promise<void> {
  // The queue is asked anew at each call, so runs started elsewhere count as well.
  const { jobs } = await ipc.apiJobQueue.queueInfo()
  // The scan mode is part of the comparison: for a PC, a run with `steam` does not hold back one
  // with `folders`. For other systems both modes are `undefined` and so equal.
  const isSameRun = (job: Job) =>
    SCAN_JOBS.includes(job.type) && job.systemCode === systemCode && job.options?.pcScanMode === options?.pcScanMode
  if (jobs.some(isSameRun)) return
  const job = options ? { systemCode, options } : { systemCode }
  // Each job is added only after the one before it was accepted, so they enter the queue in the
  // order of `SCAN_JOBS`. A rejection leaves the remaining ones out and reaches the caller's
  // `catch`.
  for (const type of SCAN_JOBS) await ipc.apiJobQueue.jobAdd({ type, ...job })
}
