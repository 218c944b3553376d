import { FormProvider } from 'react-hook-form'
import { Button, FormCheckbox, FormTextInput } from '../../kit/ComponentKit'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { Spinner } from '../../kit/Spinner'
import { SettingsBox } from '../SettingsBox'
import { DiscordLinkSection } from './DiscordLinkSection'
import { ProfileImageBox } from './ProfileImageBox'
import { useProfile } from './useProfile'

const TAGLINE_RULES = { maxLength: { value: 120, message: 'Tagline must be 120 characters or fewer.' } }

export function AccountPage() {
  const { form, profile, isLoading, profileLoad, profileSave, thumbSet } = useProfile()
  const isNsfwEnabled = form.watch('nsfwEnabled')

  return (
    <PageCanvas settingsCanvas bleedRight>
      <PageHeader variant="accent" title="Account" subTitle="Profile, email, and sign-in" />
      {!profile && isLoading && <Spinner isLate className="py-24" />}
      {!profile && !isLoading && (
        // The form is hidden until the profile has loaded: "Update" would store its empty fields.
        <LoadFailure title="Your profile could not be loaded." onRetry={profileLoad} />
      )}
      {profile && (
        <FormProvider {...form}>
          <form noValidate className="grid max-w-5xl grid-cols-1 gap-5 md:grid-cols-2" onSubmit={profileSave}>
            <ProfileImageBox name={profile.name ?? ''} thumb={profile.thumb} onThumb={thumbSet} />
            <DiscordLinkSection discordId={profile.discordId} onProfileRefresh={profileLoad} />
            <FormTextInput name="username" label="Username" required />
            <FormTextInput
              name="tagline"
              label="Profile tagline"
              placeholder="A short line for your public profile"
              rules={TAGLINE_RULES}
            />
            {/* The service cannot change the email address. */}
            <FormTextInput name="email" label="Email address" type="email" disabled wrapperClassName="md:col-span-2" />
            <SettingsBox
              title="Adult content"
              text="When enabled, mature and adult-rated games can appear in your library and browse results."
              className="md:col-span-2"
            >
              <div className="mt-4 flex items-center gap-2">
                <FormCheckbox
                  name="nsfwEnabled"
                  variant="accent"
                  checked={isNsfwEnabled}
                  label={isNsfwEnabled ? 'Enabled' : 'Disabled'}
                />
              </div>
            </SettingsBox>
            <Button type="submit" loading={form.formState.isSubmitting} className="max-w-60">
              Update
            </Button>
          </form>
        </FormProvider>
      )}
    </PageCanvas>
  )
}
