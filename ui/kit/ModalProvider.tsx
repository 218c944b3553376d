/*
 * Keeps the open dialogs in one React state record and shares it through context, so one component
 * can open a dialog that another draws. Opening stores the data under the dialog's id, closing
 * puts null there, and both queries read that same record. Ids are independent of each other, so
 * several dialogs can be open at once.
 */
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react'
import type { Id, UserFile } from '../../common/records'

/** The dialogs that one screen opens and another draws, with what the opener hands over. */
export interface ModalData {
  gameMatch: { files: UserFile[]; onComplete?: (matchedCount: number, unmatchedCount: number) => void }
  gameEdit: { gameId: Id; initialTabId?: string }
  gameCheats: { gameId: Id }
  folderBrowser: { title?: string; initialPath?: string; onSelectFolder: (path: string) => void }
  autoImportSupportedSystems: undefined
}

export type ModalId = keyof ModalData

export interface ModalContextValue {
  isModalOpen(id: ModalId): boolean
  /** Replaces the data when the dialog is open already. */
  modalOpen<Id extends ModalId>(id: Id, ...data: ModalData[Id] extends undefined ? [] : [ModalData[Id]]): void
  modalClose(id: ModalId): void
  /** Nothing while the dialog is closed. */
  modalDataGet<Id extends ModalId>(id: Id): ModalData[Id] | undefined
}

const ModalContext = createContext<ModalContextValue | null>(null)

export function ModalProvider({ children }: { children: ReactNode }) {
  const [modals, setModals] = useState<{ [Id in ModalId]?: { data: unknown } | null }>({})

  const modalOpen = useCallback<ModalContextValue['modalOpen']>((id, ...[data]) => {
    // The wrapper object keeps the entry truthy even for a dialog without data: opening
    // `autoImportSupportedSystems` stores `{ data: undefined }`, which `isModalOpen` still counts
    // as open.
    setModals((current) => ({ ...current, [id]: { data } }))
  }, [])
  const modalClose = useCallback((id: ModalId) => setModals((current) => ({ ...current, [id]: null })), [])

  // A change to any dialog makes a new value and renders the context's consumers again;
  // `modalOpen` and `modalClose` themselves stay the same functions.
  const value = useMemo<ModalContextValue>(
    () => ({
      modalOpen,
      modalClose,
      isModalOpen: (id) => Boolean(modals[id]),
      modalDataGet: <Id extends ModalId>(id: Id) => modals[id]?.data as ModalData[Id] | undefined,
    }),
    [modals, modalOpen, modalClose],
  )
  return <ModalContext value={value}>{children}</ModalContext>
}

export function useModal(): ModalContextValue {
  const value = useContext(ModalContext)
  if (!value) throw new Error('useModal must be used within a ModalProvider')
  return value
}
