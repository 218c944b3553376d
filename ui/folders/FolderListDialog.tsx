import { Folder, Gamepad2, Trash2, X } from 'lucide-react'
import { countText } from '../../common/countText'
import { STEAM_FOLDER_ID } from '../../common/library/steamGames'
import type { Id, UserFolder } from '../../common/records'
import { PlainButton } from '../kit/ComponentKit'
import { formatNumber } from '../kit/format/formatters'
import { Tooltip } from '../kit/Tooltip'
import { useDialogTitleId } from '../kit/useDialogTitleId'
import { folderParent } from './folderParent'
import type { SystemFolderRow } from './systemFolderRows'

interface FolderListDialogProps {
  row: SystemFolderRow
  removingFolderIds: ReadonlySet<Id>
  onRemove: (folderId: Id) => void
  onClose: () => void
}

/** The dialog that lists the library folders of one system. */
export function FolderListDialog({ row, removingFolderIds, onRemove, onClose }: FolderListDialogProps) {
  const titleId = useDialogTitleId()
  const { systemTitle, folderCount, systemCode, folders } = row
  return (
    <div className="flex max-h-[80vh] w-[640px] max-w-full flex-col">
      <header className="flex shrink-0 items-center justify-between gap-4 border-line border-b px-5 py-4">
        <div className="min-w-0">
          <h2 id={titleId} className="truncate font-semibold text-bright text-lg">
            {systemTitle}
          </h2>
          <p className="text-steel text-xs">
            {countText(folderCount, 'folder')} · {systemCode}
          </p>
        </div>
        <button type="button" aria-label="Close" className="rounded-md p-1 hover:text-bright" onClick={onClose}>
          <X size={18} aria-hidden />
        </button>
      </header>
      <div className="min-h-0 flex-1 overflow-y-auto px-3 py-3">
        <FolderList folders={folders ?? []} removingFolderIds={removingFolderIds} onRemove={onRemove} />
      </div>
      <footer className="flex shrink-0 items-center justify-between gap-6 border-line border-t px-5 py-4">
        <p className="text-steel text-xs">
          Moved a folder? Add its new place before you remove the old one, and its games keep their saves and settings.
        </p>
        <PlainButton onClick={onClose}>Close</PlainButton>
      </footer>
    </div>
  )
}

interface FolderListProps {
  folders: UserFolder[]
  removingFolderIds: ReadonlySet<Id>
  onRemove: (folderId: Id) => void
}

function FolderList({ folders, removingFolderIds, onRemove }: FolderListProps) {
  if (folders.length === 0) {
    return <p className="py-8 text-center text-compact text-steel">No folders added for this system yet.</p>
  }
  return (
    <ul>
      {folders.map(({ id, path, numFiles }) => {
        const Icon = id === STEAM_FOLDER_ID ? Gamepad2 : Folder
        const isRemoving = removingFolderIds.has(id)
        return (
          <li
            key={id}
            className={`flex items-center gap-2.5 rounded-md px-2 py-1.5 text-compact ${isRemoving ? 'opacity-50' : ''}`}
          >
            <div title={path} className="flex min-w-0 flex-1 items-center gap-2.5">
              <Icon size={16} aria-hidden className="shrink-0 text-steel" />
              <PathText path={path} />
              {numFiles > 0 && <span className="shrink-0 text-steel tabular-nums">({formatNumber(numFiles)})</span>}
            </div>
            <Tooltip label="Remove folder" placement="left">
              <button
                type="button"
                aria-label="Remove folder"
                disabled={isRemoving}
                className="rounded-md p-1.5 text-steel transition-colors hover:text-red-400"
                onClick={() => onRemove(id)}
              >
                <Trash2 size={15} aria-hidden />
              </button>
            </Tooltip>
          </li>
        )
      })}
    </ul>
  )
}

/** Long paths are cut in the middle: folders that lie side by side differ at their ends. */
function PathText({ path }: { path: string }) {
  const parent = folderParent(path)
  return (
    <span className="flex min-w-0 whitespace-pre text-bright">
      <span className="shrink-100 truncate">{parent}</span>
      <span className="truncate">{path.slice(parent.length)}</span>
    </span>
  )
}
