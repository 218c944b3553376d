import { useState } from 'react'
import { AlertBox } from '../../kit/AlertBox'
import { PlainButton } from '../../kit/ComponentKit'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { SettingsBox } from '../SettingsBox'
import { CredentialCard } from './CredentialCard'
import { useCredentials } from './useCredentials'

/** The settings page for credentials of external services. */
export function CredentialsPage() {
  const { value, error, retry, igdb, retroAchievements } = useCredentials()
  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader variant="accent" title="Credentials" subTitle="IGDB, RetroAchievements, and other API keys" />
      {!value && error !== undefined && (
        <LoadFailure title="Your credentials could not be read." text={error} onRetry={retry} />
      )}
      {value && (
        <div className="flex max-w-5xl flex-col gap-5">
          <AlertBox
            type="info"
            title="Local storage"
            message="Credentials are kept in a dedicated file on this device. Those for IGDB are not sent to our servers or database."
          />
          <CredentialsPath path={value.path} />
          <CredentialCard
            service="IGDB"
            title="IGDB (Twitch)"
            text="Required for game metadata and artwork. Uses Twitch client ID and client secret."
            fields={[
              { name: 'clientId', label: 'Client ID' },
              { name: 'clientSecret', label: 'Client Secret' },
            ]}
            {...igdb}
          />
          <CredentialCard
            service="RetroAchievements"
            title="RetroAchievements"
            text="Used to sync achievements and rich presence. Your RA username and web API key (password field). They are also sent to your Vantor account."
            fields={[
              { name: 'username', label: 'Username' },
              { name: 'password', label: 'Password' },
            ]}
            {...retroAchievements}
          />
        </div>
      )}
    </PageCanvas>
  )
}

function CredentialsPath({ path }: { path: string }) {
  const [isCopied, setIsCopied] = useState<boolean | null>(null)
  const copy = () =>
    navigator.clipboard.writeText(path).then(
      () => setIsCopied(true),
      () => setIsCopied(false),
    )
  return (
    <SettingsBox
      title="Credentials file path"
      text={<span className="break-all font-mono">{path}</span>}
      status={<PlainButton onClick={copy}>Copy path</PlainButton>}
    >
      {isCopied !== null && (
        <p role="status" className={`mt-2 text-compact ${isCopied ? 'text-emerald-400' : 'text-red-400'}`}>
          {isCopied ? 'Path copied to clipboard.' : 'Unable to copy path.'}
        </p>
      )}
    </SettingsBox>
  )
}
