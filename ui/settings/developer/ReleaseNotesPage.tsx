import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { releases } from './releases'

/** What each release brought. Opens by itself after an update. */
export function ReleaseNotesPage() {
  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader variant="accent" title="Whats New" subTitle="Recent releases and changes" />
      <div className="flex max-w-4xl flex-col gap-4">
        {releases.map(({ version, updates }) => (
          <section key={version} aria-label={`Version ${version}`} className="kit-card p-5">
            <h2 className="text-right font-bold text-bright text-sm">{version}</h2>
            <ul className="mt-2 flex list-disc flex-col gap-2.5 pl-5 text-compact text-primary marker:text-accent">
              {updates.map((update) => (
                <li key={update}>{update}</li>
              ))}
            </ul>
          </section>
        ))}
      </div>
    </PageCanvas>
  )
}
