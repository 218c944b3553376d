/*
 * Draws one save state as a card with its picture, source, title, time and a menu to rename or
 * delete it. The card does no service work of its own: it calls the two promises handed in by its
 * owner and reacts to their outcome. Deleting is handled here with a fade and a toast, while
 * renaming is left to the dialog, which deals with its own failures.
 */
import { format } from 'date-fns'
import { EllipsisVertical, Pencil, Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import type { ListedFileState } from '../../../common/channel/saves'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { toastError } from '../../kit/AppToasts'
import { IconButton } from '../../kit/buttons/IconButton'
import { useContextMenu } from '../../kit/ContextMenuProvider'
import { MenuRows } from '../../kit/menu/MenuRows'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { SaveStateThumbnail } from '../../webEmulator/panels/SaveStateThumbnail'
import { stateTitleGet } from '../../webEmulator/panels/stateTitleGet'
import { StateRenameDialog } from './StateRenameDialog'
import './saveStateCard.css'

/** The card has faded out before the service is asked. */
const FADE_MS = 220

/**
 * Both callbacks must reject on failure, since that is the only sign the card and its dialog get.
 */
interface SaveStateCardProps {
  state: ListedFileState
  onDelete: () => Promise<void>
  onRename: (title: string) => Promise<void>
}

/** One cloud state, with its picture. A state that could not be deleted comes back. */
export function SaveStateCard({ state, onDelete, onRename }: SaveStateCardProps) {
  const [isDeleting, setIsDeleting] = useState(false)
  const [isRenaming, setIsRenaming] = useState(false)
  // The state's own title, possibly empty. The rename dialog starts from this one and not from
  // `titleShown`, which may be a substitute.
  const title = state.title?.trim() ?? ''
  const gameTitle = state.userFile.game?.title?.trim() ?? ''
  const titleShown = stateTitleGet(title, gameTitle) || '-'
  const isAuto = state.sourceType === 'AUTO'

  // Fades the card, waits for the fade, then asks the service. After a success `isDeleting` stays
  // true, so the card remains faded until the owner's list no longer holds it.
  const remove = async () => {
    if (isDeleting) return
    setIsDeleting(true)
    await new Promise((resolve) => setTimeout(resolve, FADE_MS))
    try {
      await onDelete()
    } catch (error) {
      toastError(ipcErrorMessage(error, 'Failed to delete. Please try again.'))
      // Brings the card back and makes the menu rows usable again.
      setIsDeleting(false)
    }
  }

  return (
    <article className="save-state-card" data-leaving={isDeleting || undefined}>
      <div className="relative">
        <SaveStateThumbnail userFileState={state} />
        <span className="save-state-badge" data-auto={isAuto || undefined}>
          {isAuto ? 'Auto' : 'Manual'}
        </span>
      </div>
      <div className="flex flex-col gap-0.5 p-2.5">
        <h2 title={titleShown} className="truncate font-semibold text-bright text-compact">
          {titleShown}
        </h2>
        <div className="flex items-center justify-between gap-1 text-steel text-xs">
          {format(utcTimeRead(state.createdAt), 'MMM d, yyyy HH:mm')}
          <StateMenu
            title={titleShown === '-' ? gameTitle || 'this state' : titleShown}
            isDisabled={isDeleting}
            onRename={() => setIsRenaming(true)}
            onDelete={remove}
          />
        </div>
      </div>
      <StateRenameDialog isOpen={isRenaming} title={title} onSave={onRename} onClose={() => setIsRenaming(false)} />
    </article>
  )
}

interface StateMenuProps {
  title: string
  isDisabled: boolean
  onRename: () => void
  onDelete: () => void
}

/**
 * The menu itself is drawn by the context menu provider. This component holds just the button and
 * hands over the rows when it is clicked.
 */
function StateMenu({ title, isDisabled, onRename, onDelete }: StateMenuProps) {
  const menu = useContextMenu()
  const triggerRef = useRef<HTMLButtonElement>(null)
  // The provider knows its open menu by the trigger's ref, so one card's button does not look
  // active for another card's menu. Without a provider this is false, and a click does nothing.
  const isOpen = menu?.contextMenuTriggerRef === triggerRef
  // Wraps an action so that the menu is closed before it runs.
  const select = (action: () => void) => () => {
    menu?.contextMenuClose()
    action()
  }
  const toggle = () => {
    if (isOpen) return menu.contextMenuClose()
    // Built at the click, so `isDisabled` is that of the moment of opening.
    const rows = [
      { label: 'Rename', icon: Pencil, isDisabled, onSelect: select(onRename) },
      { label: 'Delete', icon: Trash2, isDisabled, isDanger: true, onSelect: select(onDelete) },
    ]
    menu?.contextMenuOpen(triggerRef, <MenuRows rows={rows} />, null, { placement: 'bottom-end' })
  }
  return (
    <IconButton
      ref={triggerRef}
      label={`Actions for ${title}`}
      className="-my-1 shrink-0"
      isActive={isOpen}
      aria-expanded={isOpen}
      onClick={toggle}
    >
      <EllipsisVertical size={15} aria-hidden />
    </IconButton>
  )
}
