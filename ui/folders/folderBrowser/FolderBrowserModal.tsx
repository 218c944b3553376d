import { ArrowLeft, Check, Folder, FolderOpen, HardDrive, X } from 'lucide-react'
import { ActionButton, PlainButton } from '../../kit/ComponentKit'
import { Modal } from '../../kit/Modal'
import { type ModalData, useModal } from '../../kit/ModalProvider'
import { Spinner } from '../../kit/Spinner'
import { useDialogTitleId } from '../../kit/useDialogTitleId'
import { type Drive, useDrives, useFolderBrowser } from './useFolderBrowser'

/** Lets any settings page ask for a folder: `modalOpen('folderBrowser', { onSelectFolder })`. */
export function FolderBrowserModal() {
  const { isModalOpen, modalDataGet, modalClose } = useModal()
  const isOpen = isModalOpen('folderBrowser')
  const data = modalDataGet('folderBrowser')
  const { drives, isLoading } = useDrives(isOpen)
  const close = () => modalClose('folderBrowser')
  return (
    <Modal isOpen={isOpen} closeModal={close}>
      {data && <FolderBrowser data={data} drives={drives} isLoadingDrives={isLoading} onClose={close} />}
    </Modal>
  )
}

interface FolderBrowserProps {
  data: ModalData['folderBrowser']
  drives: Drive[]
  isLoadingDrives: boolean
  onClose: () => void
}

function FolderBrowser({ data, drives, isLoadingDrives, onClose }: FolderBrowserProps) {
  const titleId = useDialogTitleId()
  const browser = useFolderBrowser(data.initialPath)
  const path = browser.location?.path

  const select = () => {
    if (path === undefined) return
    data.onSelectFolder?.(path)
    onClose()
  }

  return (
    <div className="flex max-h-[80vh] w-[700px] max-w-full flex-col">
      <header className="flex shrink-0 items-center justify-between border-line border-b px-5 py-4">
        <h2 id={titleId} className="font-semibold text-bright text-lg">
          {data.title || 'Select Folder'}
        </h2>
        <button type="button" aria-label="Close" className="rounded-md p-1 hover:text-bright" onClick={onClose}>
          <X size={18} aria-hidden />
        </button>
      </header>
      <div className="shrink-0 px-5 pt-4">
        <p className="mb-2 font-bold text-micro text-steel uppercase tracking-[0.12em]">Drives</p>
        {isLoadingDrives && <Spinner size={20} className="h-9 w-9" />}
        <div className="flex max-h-28 flex-wrap gap-2 overflow-y-auto">
          {!isLoadingDrives &&
            drives.map((drive) => (
              <DriveButton
                key={drive.root}
                drive={drive}
                isChosen={drive.root === browser.driveChosen}
                onOpen={() => browser.driveOpen(drive.root)}
              />
            ))}
        </div>
        {path !== undefined && (
          <p className="mt-3 flex items-center gap-2 rounded-lg bg-deep px-3 py-2 font-mono text-bright text-xs">
            <FolderOpen size={15} aria-hidden className="shrink-0 text-amber-400" />
            <span className="break-all">{path}</span>
          </p>
        )}
      </div>
      <div className="flex h-[300px] min-h-0 shrink flex-col px-5 py-3">
        {path !== undefined && (
          <button
            type="button"
            className="mb-1 flex shrink-0 items-center gap-2 self-start rounded-md px-2 py-1.5 text-compact hover:text-bright"
            onClick={browser.back}
          >
            <ArrowLeft size={15} aria-hidden /> {browser.isAtDrive ? 'Back to Drives' : 'Back'}
          </button>
        )}
        {browser.error && (
          <p
            role="alert"
            className="mb-2 shrink-0 break-all rounded-lg bg-red-500/10 px-3 py-2 text-compact text-red-400"
          >
            {browser.error}
          </p>
        )}
        <div className="min-h-0 flex-1 overflow-y-auto">
          <FolderList browser={browser} />
        </div>
      </div>
      <footer className="flex shrink-0 items-center justify-between border-line border-t px-5 py-4">
        <PlainButton onClick={onClose}>Cancel</PlainButton>
        <ActionButton disabled={path === undefined} onClick={select}>
          <Check size={16} aria-hidden /> Select This Folder
        </ActionButton>
      </footer>
    </div>
  )
}

function DriveButton({ drive, isChosen, onOpen }: { drive: Drive; isChosen: boolean; onOpen: () => void }) {
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      className={`flex items-center gap-2 rounded-lg px-3 py-2 text-compact ${isChosen ? 'bg-accent text-on-accent' : 'bg-elevated hover:text-bright'}`}
      onClick={onOpen}
    >
      <HardDrive size={15} aria-hidden />
      {drive.label} ({drive.letter})
    </button>
  )
}

function FolderList({ browser }: { browser: ReturnType<typeof useFolderBrowser> }) {
  const { isLoading, driveChosen, folders, folderOpen } = browser
  if (isLoading) return <Spinner isLate className="h-full" />
  if (driveChosen === null || folders.length === 0) {
    return (
      <p className="flex h-full items-center justify-center text-compact text-steel">
        {driveChosen !== null ? 'No folders found in this directory' : 'Select a drive to browse folders'}
      </p>
    )
  }
  return folders.map((folder) => (
    <button
      key={folder.path}
      type="button"
      className="group flex w-full items-center gap-2.5 rounded-md px-2 py-1.5 text-left text-compact hover:bg-elevated hover:text-bright"
      onClick={() => folderOpen(folder)}
    >
      <Folder size={15} aria-hidden className="shrink-0 text-steel group-hover:text-amber-400" />
      <span className="truncate">{folder.name}</span>
    </button>
  ))
}
