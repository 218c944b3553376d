import { useEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'
import type { SystemCodeType } from '../../common/enumerations'
import type { Id } from '../../common/records'
import { Modal } from '../kit/Modal'
import { PageCanvas } from '../kit/PageCanvas'
import { PageHeader } from '../kit/PageHeader'
import { useSystems } from '../state/systems/SystemsStore'
import { FolderListDialog } from './FolderListDialog'
import { GameFoldersTable } from './GameFoldersTable'
import { subTitleGet, systemFolderRowCreate } from './systemFolderRows'
import { useAddFolderHelpers } from './useAddFolderHelpers'
import { useFolderActions } from './useFolderActions'
import { useSystemFolders } from './useSystemFolders'

/** Where the player says which folders hold the games of which system. */
export function GameFoldersPage() {
  const systemCodeFirst = useSearchParams()[0].get('systemCode')
  const systems = useSystems()
  const folders = useSystemFolders(systems)
  const { systemFolders, foldersLoad } = folders
  const actions = useFolderActions(folders)
  const addFolderHelpers = useAddFolderHelpers(systems)
  const [viewedSystemCode, setViewedSystemCode] = useState<SystemCodeType | null>(null)
  const viewedSystem = systems.find(({ code }) => code === viewedSystemCode)
  const dialogClose = () => setViewedSystemCode(null)

  // Whoever comes because of one system sees its folders at once. Once closed, the dialog stays closed.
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
      <PageHeader variant="accent" title="Game Folders" subTitle={subTitleGet(systems, systemFolders)} />
      <GameFoldersTable
        {...{ systems, systemFolders, systemCodeFirst, addFolderHelpers, actions }}
        onFoldersOpen={setViewedSystemCode}
        onFoldersLoad={foldersLoad}
      />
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
