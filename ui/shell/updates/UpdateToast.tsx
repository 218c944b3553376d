import { ArrowDownToLine, RotateCw } from 'lucide-react'
import type { Toast } from 'react-hot-toast'
import type { AppUpdateState } from '../../../common/records'

interface UpdateToastProps {
  toast: Pick<Toast, 'visible'>
  state: AppUpdateState
  onDownload: () => void
  onRestart: () => void
  onRemindLater: () => void
}

export function UpdateToast({ toast, state, onDownload, onRestart, onRemindLater }: UpdateToastProps) {
  const version = state.updateInfo?.version || 'latest'
  const isDownloaded = state.status === 'downloaded'
  const Icon = isDownloaded ? RotateCw : ArrowDownToLine
  return (
    <div
      role="status"
      className={`w-[380px] rounded-xl border border-line bg-base p-4 shadow-floating transition duration-200 ${
        toast.visible ? 'opacity-100 starting:translate-y-3 starting:opacity-0' : 'translate-y-3 opacity-0'
      }`}
    >
      <div className="flex gap-3">
        <span className="flex size-9 shrink-0 items-center justify-center rounded-lg bg-accent/15 text-accent">
          <Icon size={18} aria-hidden />
        </span>
        <div>
          <p className="font-semibold text-bright">{isDownloaded ? 'Update ready to install' : 'Update available'}</p>
          <p className="mt-1 text-compact">
            {isDownloaded
              ? `Version ${version} has been downloaded. Restart Vantor to finish updating.`
              : `Version ${version} is available. Please update to keep Vantor current.`}
          </p>
        </div>
      </div>
      <div className="mt-4 flex justify-end gap-2 font-medium text-compact">
        <button
          type="button"
          className="rounded-lg px-3 py-1.5 hover:bg-elevated hover:text-bright"
          onClick={onRemindLater}
        >
          Remind me later
        </button>
        <button
          type="button"
          className="rounded-lg bg-accent px-3 py-1.5 text-on-accent hover:brightness-110"
          onClick={isDownloaded ? onRestart : onDownload}
        >
          {isDownloaded ? 'Restart now' : 'Download now'}
        </button>
      </div>
    </div>
  )
}
