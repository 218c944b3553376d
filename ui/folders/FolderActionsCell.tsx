import type { ReactNode } from 'react'
import { SystemCodeType } from '../../common/enumerations'
import { STEAM_FOLDER_ID } from '../../common/library/steamGames'
import { PlainButton } from '../kit/ComponentKit'
import { Spinner } from '../kit/Spinner'
import { Tooltip } from '../kit/Tooltip'
import { ScreenLink } from '../state/navigation/ScreenLink'
import type { AddFolderHelper } from './folderGate'
import type { SystemFolderRow } from './systemFolderRows'
import type { useFolderActions } from './useFolderActions'

interface FolderActionsCellProps {
  row: SystemFolderRow
  addFolderHelper?: AddFolderHelper
  actions: ReturnType<typeof useFolderActions>
}

export function FolderActionsCell({ row, addFolderHelper, actions }: FolderActionsCellProps) {
  const { system, systemCode, isAvailable, folders } = row
  if (!isAvailable) return <ScreenLink to="/settings/emulators/">Install emulator</ScreenLink>
  if (addFolderHelper) {
    const { href, message } = addFolderHelper
    return (
      <Tooltip label={message}>
        <ScreenLink to={href}>Setup required</ScreenLink>
      </Tooltip>
    )
  }
  const { isSteamScanning, isSteamRemoving } = actions
  const isSteamBusy = isSteamScanning || isSteamRemoving
  const hasSteamFolder = folders?.some(({ id }) => id === STEAM_FOLDER_ID) ?? false
  return (
    <div className="flex flex-wrap justify-end gap-2">
      {systemCode === SystemCodeType.PC && (
        <>
          <RowButton busyText={isSteamScanning && 'Scanning...'} disabled={isSteamBusy} onClick={actions.steamAdd}>
            Add Steam
          </RowButton>
          <Tooltip label="Remove Steam games from the library. Does not uninstall Steam or delete game files.">
            <RowButton
              busyText={isSteamRemoving && 'Removing...'}
              disabled={isSteamBusy || !hasSteamFolder}
              onClick={actions.steamRemove}
            >
              Remove Steam
            </RowButton>
          </Tooltip>
        </>
      )}
      <RowButton
        busyText={actions.addingSystem === systemCode && 'Adding...'}
        onClick={() => actions.folderAdd(system)}
      >
        Add Folder
      </RowButton>
    </div>
  )
}

interface RowButtonProps {
  /** Replaces the label while the work runs, and disables the button. */
  busyText: string | false
  disabled?: boolean
  onClick: () => void
  children: ReactNode
}

function RowButton({ busyText, disabled = false, onClick, children }: RowButtonProps) {
  return (
    <PlainButton
      size="small"
      disabled={disabled || busyText !== false}
      className="disabled:pointer-events-none"
      onClick={onClick}
    >
      {busyText !== false && <Spinner size={12} />}
      {busyText || children}
    </PlainButton>
  )
}
