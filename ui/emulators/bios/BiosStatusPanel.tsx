import type { BiosCheckResult } from '../../../common/channel/fileSystem'
import { BiosStatus, type SystemCodeType } from '../../../common/enumerations'
import type { LaunchCore, LaunchEmulator } from '../../../common/records'
import { EmptyState } from '../../kit/EmptyState'
import { byCharacterCodes } from '../../kit/format/byCharacterCodes'
import { coreSystemsLabel } from '../cores/coreSystemsLabel'
import { isCoreFrontend, isRetroArch } from '../emulatorKinds'
import { EmulatorPathEditor } from '../paths/EmulatorPathEditor'
import { pathShown } from '../paths/pathShown'
import { BiosStatusIcon, BiosStatusLine, biosStatusText } from './BiosStatusLine'
import { biosStatusOf, biosSystemsOf, bySystemName, filesRequiredOf, systemNameOf } from './emulatorBios'
import { SystemFiles } from './SystemFiles'
import { useBiosCheck } from './useBiosCheck'

interface BiosStatusPanelProps {
  userEmulator: LaunchEmulator
  /** Set on the page of a core. */
  userEmulatorCore?: LaunchCore
}

/** The tab "BIOS": the files that an emulator or one of its cores needs, and which of them were found. */
export function BiosStatusPanel({ userEmulator, userEmulatorCore }: BiosStatusPanelProps) {
  const emulator = userEmulator.emulator ?? {}
  const isFrontend = isCoreFrontend(emulator)
  const systemCodes = biosSystemsOf(
    userEmulatorCore ? userEmulatorCore.emulatorCore.systemEmulatorCores : userEmulator.emulator?.systemEmulators,
  )
  const { status, checks, folder, isVerifying } = useBiosCheck(userEmulator, {
    systemCodes,
    folderGet: isFrontend ? frontendFolderGet : ({ pathBios }) => pathBios?.trim() || null,
    isStored: !userEmulatorCore,
    onComplete: isFrontend ? undefined : biosFolderConfirm,
  })
  const statusShown = status ?? (userEmulatorCore ? null : userEmulator.biosStatus) ?? BiosStatus.NOT_CHECKED
  const cores = isFrontend || userEmulatorCore ? [] : coresWithBios(userEmulator)
  const line = (
    <BiosStatusLine
      status={statusShown}
      {...biosStatusText(statusShown, isFrontend)}
      verifyingText={isVerifying && 'Verifying BIOS files...'}
    />
  )

  return (
    <div className="flex max-w-3xl flex-col gap-4">
      {!userEmulatorCore && (!isFrontend || isRetroArch(emulator)) && (
        <section className="kit-card p-5">
          <EmulatorPathEditor userEmulator={userEmulator} fields={['pathBios']} />
        </section>
      )}
      {systemCodes.length > 0 && !isFrontend && (
        <>
          <section className="kit-card px-5 py-4">{line}</section>
          <SystemFiles kind="BIOS" systemCodes={systemCodes} checks={checks} />
        </>
      )}
      {systemCodes.length > 0 && isFrontend && (
        <section className="kit-card">
          <div className="px-5 py-4">
            {line}
            {folder && (
              <p className="mt-1.5 break-all font-mono text-steel text-xs" title="System/BIOS Path">
                {pathShown(folder)}
              </p>
            )}
          </div>
          {systemCodes.toSorted(bySystemName).map((code) => (
            <SystemRow key={code} code={code} check={checks.find(({ systemCode }) => systemCode === code)} />
          ))}
        </section>
      )}
      {cores.length > 0 && (
        <section className="kit-card">
          {cores.map((core) => (
            <CoreRow key={core.id} core={core} />
          ))}
        </section>
      )}
      {systemCodes.length === 0 && cores.length === 0 && (
        <EmptyState
          title="No BIOS Required"
          text={
            userEmulatorCore
              ? 'This core does not require BIOS files.'
              : 'This emulator and its installed cores do not require BIOS files.'
          }
        />
      )}
    </div>
  )
}

/** All cores of a front-end share one BIOS folder. */
async function frontendFolderGet(userEmulator: LaunchEmulator): Promise<string | null> {
  const chosen = userEmulator.pathBios?.trim()
  if (chosen) return chosen
  const locations = await ipc.apiEmulator.resourceLocationsGet(userEmulator)
  return locations.find(({ type }) => type === 'system')?.path.trim() || null
}

/**
 * The core process writes the folder into the emulator's settings, or copies the files to where the emulator looks for
 * them.
 */
async function biosFolderConfirm(userEmulator: LaunchEmulator, folder: string): Promise<void> {
  const result = await ipc.apiEmulator.afterBiosConfirmed(userEmulator, folder)
  if (!result.ok) console.warn('afterBiosConfirmed failed', result)
}

const coresWithBios = ({ cores }: LaunchEmulator) =>
  cores
    .filter(({ emulatorCore }) => biosSystemsOf(emulatorCore.systemEmulatorCores).length > 0)
    .sort((one, other) => byCharacterCodes(one.emulatorCore.title, other.emulatorCore.title))

function SystemRow({ code, check }: { code: SystemCodeType; check?: BiosCheckResult }) {
  const status = check ? systemStatusOf(check) : BiosStatus.NOT_CHECKED
  const requiredCount = check?.totalRequired ?? filesRequiredOf(code).length
  const missing = (check?.files ?? []).filter(({ found }) => !found).map(({ fileName }) => fileName)
  const isLacking = status === BiosStatus.MISSING || status === BiosStatus.PARTIAL
  const { text, tone } = biosStatusText(status, true)
  return (
    <div className="emulator-bios-row">
      <BiosStatusIcon status={status} />
      <div className="min-w-0 flex-1">
        <h2 className="font-medium text-bright text-compact">{systemNameOf(code)}</h2>
        {requiredCount === 0 ? (
          <p className="text-steel text-xs">
            {check?.totalFound ? 'Optional BIOS files found' : 'No required BIOS files for this system'}
          </p>
        ) : (
          <>
            <p className="emulator-tone text-xs" data-tone={tone}>
              {text}
            </p>
            {isLacking && missing.length > 0 && (
              <p className="truncate text-steel text-xs" title={missing.join(', ')}>
                Missing: {missing.join(', ')}
              </p>
            )}
          </>
        )}
      </div>
      <span className="shrink-0 text-steel text-xs tabular-nums">{countText(check, requiredCount)}</span>
    </div>
  )
}

/** A system without required files counts as complete, even without a BIOS folder. */
function systemStatusOf(check: BiosCheckResult): BiosStatus {
  if (check.allRequiredFound) return BiosStatus.COMPLETE
  return check.totalRequired > 0 ? biosStatusOf([check]) : BiosStatus.NOT_REQUIRED
}

function countText(check: BiosCheckResult | undefined, requiredCount: number): string {
  if (!check?.files.length) return 'Not checked'
  const requiredFound = check.files.filter(({ required, found }) => required && found).length
  return requiredCount > 0
    ? `${requiredFound}/${requiredCount} required found`
    : `${check.totalFound}/${check.files.length} optional found`
}

/** Each core of a stand-alone emulator has a BIOS folder and a status of its own. */
function CoreRow({ core: { emulatorCore, biosStatus, pathBios } }: { core: LaunchCore }) {
  const status = biosStatus ?? BiosStatus.NOT_CHECKED
  const { text, tone } = biosStatusText(status, false)
  return (
    <div className="emulator-bios-row">
      <BiosStatusIcon status={status} />
      <div className="min-w-0 flex-1">
        <h2 className="font-medium text-bright text-compact">{emulatorCore.title}</h2>
        <p className="text-steel text-xs" title={emulatorCore.core}>
          {coreSystemsLabel(emulatorCore) || emulatorCore.core}
        </p>
        <p className="emulator-tone text-xs" data-tone={tone}>
          {text}
        </p>
        <p className="text-steel text-xs">
          Systems: {biosSystemsOf(emulatorCore.systemEmulatorCores).map(systemNameOf).join(', ')}
        </p>
        {pathBios && (
          <p className="break-all font-mono text-steel text-xs" title="BIOS Path">
            {pathShown(pathBios)}
          </p>
        )}
      </div>
    </div>
  )
}
