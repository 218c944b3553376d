/*
 * Draws the notice about an update in one of two forms, one offering the download and one the
 * restart. It keeps no state: the status picks icon, title, text and second button, and each click
 * goes to a callback of the caller.
 */
import { ArrowDownToLine, RotateCw } from 'lucide-react'
import type { Toast } from 'react-hot-toast'
import type { AppUpdateState } from '../../../common/records'
import { NoticeToast } from '../../kit/NoticeToast'

interface UpdateToastProps {
  /**
   * Just the flag is needed, so any object with it will do.
   */
  toast: Pick<Toast, 'visible'>
  state: AppUpdateState
  onDownload: () => void
  onRestart: () => void
  onRemindLater: () => void
}

export function UpdateToast({ toast, state, onDownload, onRestart, onRemindLater }: UpdateToastProps) {
  const version = state.updateInfo?.version || 'latest'
  // Every other status gets the download form, so the caller has to filter out states such as
  // "downloading".
  const isDownloaded = state.status === 'downloaded'
  return (
    <NoticeToast
      isVisible={toast.visible}
      icon={isDownloaded ? RotateCw : ArrowDownToLine}
      title={isDownloaded ? 'Update ready to install' : 'Update available'}
      actions={[
        { label: 'Remind me later', onClick: onRemindLater },
        isDownloaded ? { label: 'Restart now', onClick: onRestart } : { label: 'Download now', onClick: onDownload },
      ]}
    >
      {isDownloaded
        ? `Version ${version} has been downloaded. Restart Vantor to finish updating.`
        : `Version ${version} is available. Please update to keep Vantor current.`}
    </NoticeToast>
  )
}
