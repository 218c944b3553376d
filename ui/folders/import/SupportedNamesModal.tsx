import { TextButton } from '../../kit/ComponentKit'
import { Modal } from '../../kit/Modal'
import { ModalPanel } from '../../kit/ModalPanel'
import { useModal } from '../../kit/ModalProvider'
import { autoImportSupportedNames } from './autoImportFolderMap'

const MODAL_ID = 'autoImportSupportedSystems'

export function SupportedNamesButton() {
  const { modalOpen } = useModal()
  return <TextButton onClick={() => modalOpen(MODAL_ID)}>View supported folder names</TextButton>
}

export function SupportedNamesModal() {
  const { isModalOpen, modalClose } = useModal()
  const close = () => modalClose(MODAL_ID)
  return (
    <Modal isOpen={isModalOpen(MODAL_ID)} closeModal={close} lockScroll>
      <div className="flex h-[70vh] w-[640px] max-w-full flex-col">
        <ModalPanel title="Supported folder names" isReadOnly onClose={close}>
          <p className="px-6 py-4">
            These folder names (after normalization) map to a system. One line can list several names that all resolve
            to the same system.
          </p>
          <table className="import-names">
            <thead>
              <tr>
                <th>System</th>
                <th>Folder name(s)</th>
              </tr>
            </thead>
            <tbody>
              {autoImportSupportedNames.map(({ systemCode, folderSlugs }) => (
                <tr key={systemCode}>
                  <td className="font-mono text-bright">{systemCode}</td>
                  <td>{folderSlugs.join(', ')}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </ModalPanel>
      </div>
    </Modal>
  )
}
