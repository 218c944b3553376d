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

/** Shown after the start of a mass import, which goes on in the background. */
export function AutoImportProcessingPage() {
  const navigate = useNavigate()
  return (
    <PageCanvas bleedRight settingsCanvas containScrollInChildren>
      {/* Low enough to be seen whole while the job list of the title bar is open. */}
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
