import { FolderInput } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'
import type { SystemCodeType } from '../../common/enumerations'
import type { Id } from '../../common/records'
import { EmulatorsUnknown } from '../emulators/EmulatorsUnknown'
import { AlertBox } from '../kit/AlertBox'
import { PlainButton, TextButton } from '../kit/ComponentKit'
import { Modal } from '../kit/Modal'
import { PageCanvas } from '../kit/PageCanvas'
import { PageHeader } from '../kit/PageHeader'
import { useHistoryNavigate } from '../state/navigation/useHistoryNavigate'
import { useSystems } from '../state/systems/SystemsStore'
import { useAreSystemsKnown } from '../state/systems/useAreSystemsKnown'
import { FolderListDialog } from './FolderListDialog'
import { GameFoldersTable } from './GameFoldersTable'
import { AUTO_IMPORT_PAGE } from './import/AutoImport'
import { subTitleGet, systemFolderRowCreate } from './systemFolderRows'
import { useAddFolderHelpers } from './useAddFolderHelpers'
import { useFolderActions } from './useFolderActions'
import { useSystemFolders } from './useSystemFolders'

/** The settings page for library folders: which folders hold the games of which system. */
export function GameFoldersPage() {
  const systemCodeFirst = useSearchParams()[0].get('systemCode')
  const systems = useSystems()
  const areSystemsKnown = useAreSystemsKnown()
  const { systemFolders, hasFailed, retry } = useSystemFolders(systems)
  const actions = useFolderActions()
  const addFolderHelpers = useAddFolderHelpers(systems)
  const [viewedSystemCode, setViewedSystemCode] = useState<SystemCodeType | null>(null)
  const viewedSystem = systems.find(({ code }) => code === viewedSystemCode)
  const { navigate } = useHistoryNavigate()
  const dialogClose = () => setViewedSystemCode(null)

  // With `systemCode` in the address, the dialog of that system's folders opens by itself, once for each visit.
  const isAutoOpened = useRef(false)
  useEffect(() => {
    const system = systems.find(({ code }) => code === systemCodeFirst)
    if (isAutoOpened.current || !system || !systemFolders[system.code]?.length) return
    isAutoOpened.current = true
    setViewedSystemCode(system.code)
  }, [systems, systemFolders, systemCodeFirst])

  const folderRemove = async (systemCode: SystemCodeType, folderId: Id) => {
    const leftCount = await actions.folderRemove(systemCode, folderId)
    if (leftCount === 0) setViewedSystemCode((viewed) => (viewed === systemCode ? null : viewed))
  }

  return (
    <PageCanvas settingsCanvas bleedRight containScrollInChildren skipCanvasBottomPadding className="pb-4">
      <div className="flex items-center justify-between gap-8">
        <PageHeader variant="accent" title="Game Folders" subTitle={subTitleGet(systems, systemFolders)} />
        <PlainButton onClick={() => navigate(AUTO_IMPORT_PAGE)}>
          <FolderInput size={16} aria-hidden /> Mass import
        </PlainButton>
      </div>
      {areSystemsKnown ? (
        <>
          {hasFailed && (
            <div className="mb-4 shrink-0">
              <AlertBox type="error" title="Your folders could not be loaded.">
                <TextButton onClick={retry}>Retry</TextButton>
              </AlertBox>
            </div>
          )}
          <GameFoldersTable
            systems={systems}
            systemFolders={systemFolders}
            systemCodeFirst={systemCodeFirst}
            addFolderHelpers={addFolderHelpers}
            actions={actions}
            onFoldersOpen={setViewedSystemCode}
          />
        </>
      ) : (
        // Every system would look as if it had no emulator.
        <EmulatorsUnknown text="Folders can be added once it is known which systems you can play." />
      )}
      <Modal isOpen={viewedSystem !== undefined} closeModal={dialogClose} lockScroll>
        {viewedSystem && (
          <FolderListDialog
            row={systemFolderRowCreate(viewedSystem, systemFolders)}
            removingFolderIds={actions.removingFolderIds}
            onRemove={(folderId) => folderRemove(viewedSystem.code, folderId)}
            onClose={dialogClose}
          />
        )}
      </Modal>
    </PageCanvas>
  )
}
