import { Layers } from 'lucide-react'
import { useNavigate } from 'react-router'
import { EmulatorsLoaded } from '../../emulators/EmulatorsLoaded'
import { Button } from '../../kit/ComponentKit'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { DASHBOARD } from '../../state/navigation/useBackGo'
import { AutoImport } from './AutoImport'

export const AutoImportPage = () => (
  <PageCanvas bleedRight settingsCanvas containScrollInChildren>
    <EmulatorsLoaded>{() => <AutoImport />}</EmulatorsLoaded>
  </PageCanvas>
)

/** After the start of an import, which needs nobody to watch it. */
export function AutoImportProcessingPage() {
  const navigate = useNavigate()
  return (
    <PageCanvas bleedRight settingsCanvas containScrollInChildren>
      {/* Low enough to be seen whole while the title bar shows its list of jobs. */}
      <div className="kit-card mx-auto mt-auto mb-[12vh] flex w-[480px] max-w-full flex-col items-center gap-2 p-10 text-center">
        <div className="kit-choice-icon mb-3">
          <Layers size={24} aria-hidden />
        </div>
        <PageHeader variant="accent" title="Import running in background" />
        <p>You can leave this screen safely while the import continues.</p>
        <Button className="mt-5 h-11" onClick={() => navigate(DASHBOARD)}>
          Continue to dashboard
        </Button>
      </div>
    </PageCanvas>
  )
}
