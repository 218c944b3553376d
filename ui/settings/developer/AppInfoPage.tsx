import { Upload } from 'lucide-react'
import { useState } from 'react'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { PlainButton } from '../../kit/ComponentKit'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { Tabs } from '../../kit/Tabs'
import { answerWithin, PICTURE_LIMIT_MS } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { useLoaded } from '../../state/loader/useLoaded'
import { type LogKind, LogViewer } from './LogViewer'

const appFactsLoader = keyedLoaderCreate('[AppInfo] Version and data folder are not known', async () => {
  const [version, userDataPath] = await Promise.all([ipc.apiApp.appVersionGet(), ipc.apiApp.appPathGet('userData')])
  return { version, userDataPath }
})

/** What somebody who helps the player asks for: version, data folder and logs. */
export function AppInfoPage() {
  const { value } = useLoaded(appFactsLoader)
  const [kind, setKind] = useState<LogKind>('combined')
  const [isUploading, run] = useBusyAction()
  return (
    <PageCanvas settingsCanvas bleedRight containScrollInChildren>
      <PageHeader variant="accent" title="App" subTitle="Version, paths, and diagnostic logs" />
      <dl className="kit-card grid shrink-0 grid-cols-[auto_minmax(0,1fr)] gap-6 p-5">
        <Fact name="Version" value={value?.version} />
        <Fact name="User data path" value={value?.userDataPath} />
      </dl>
      <Tabs
        className="mt-5 mb-3 shrink-0"
        tabsStripOnly
        activeTab={kind}
        onTabChange={setKind}
        tabs={[
          { key: 'combined', label: 'Combined log' },
          { key: 'error', label: 'Error log' },
        ]}
        tabsTrailing={
          <PlainButton disabled={isUploading} aria-busy={isUploading} onClick={() => run(logsUploadRun)}>
            <Upload size={14} aria-hidden />
            {isUploading ? 'Uploading...' : 'Upload logs'}
          </PlainButton>
        }
      />
      <LogViewer key={kind} kind={kind} />
    </PageCanvas>
  )
}

function Fact({ name, value }: { name: string; value: string | undefined }) {
  return (
    <div className="min-w-24">
      <dt className="text-steel text-xs">{name}</dt>
      <dd title={value} className="mt-1 break-all font-mono text-bright text-compact">
        {value || '—'}
      </dd>
    </div>
  )
}

async function logsUploadRun() {
  try {
    const answer = await answerWithin(ipc.apiLogger.logsUpload(), PICTURE_LIMIT_MS)
    if (!isServiceFailure(answer) && answer?.url) toastSuccess('Logs uploaded')
    else toastError([(answer as { message?: string | string[] } | null)?.message].flat().join(' ') || 'Upload failed')
  } catch (error) {
    console.error('[AppInfo] The logs were not uploaded:', error)
    toastError('Upload failed')
  }
}
