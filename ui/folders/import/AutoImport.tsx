/*
 * Draws the mass import in two variants, one for the settings and one for the welcome wizard. Both
 * get their state and actions from one hook and pass that object on to the table and the buttons.
 * The player picks a root folder, its subfolders are scanned, and he reviews the rows before he
 * starts. The variants part after the start: the settings move on to a page of their own, while
 * the wizard stays and shows a waiting notice until the jobs are queued.
 */
import { ArrowRight, Folder, FolderSearch, RotateCw } from 'lucide-react'
import { useNavigate } from 'react-router'
import { countText } from '../../../common/countText'
import { ActionCard } from '../../kit/ActionCard'
import { AlertBox } from '../../kit/AlertBox'
import { BackButton } from '../../kit/buttons/BackButton'
import { ActionButton, PlainButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageHeader } from '../../kit/PageHeader'
import { PixelPicture } from '../../kit/PixelPicture'
import { Spinner } from '../../kit/Spinner'
import { TitledPanel } from '../../kit/TitledPanel'
import { useIsShown } from '../../kit/useIsShown'
import { DASHBOARD } from '../../state/navigation/useBackGo'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { AutoImportTable } from './AutoImportTable'
import { ImportWait } from './ImportWait'
import { SupportedNamesButton, SupportedNamesModal } from './SupportedNamesModal'
import { type AutoImportState, useAutoImport } from './useAutoImport'
import './import.css'

/**
 * The two callbacks reach only the wizard's variant; the settings variant is rendered without
 * props.
 */
interface AutoImportProps {
  variant?: 'settings' | 'welcome'
  /**
   * Without it, the wizard's variant shows no back button.
   */
  onBack?: () => void
  /** Called by the wizard's variant when all install and scan jobs are queued. */
  onImportQueued?: () => void
}

/**
 * The slash at the end matters, because the path of the processing page is made by appending to
 * it.
 */
export const AUTO_IMPORT_PAGE = '/settings/folders/auto-import/'
const PROCESSING_PAGE = `${AUTO_IMPORT_PAGE}processing`

const NO_SYSTEMS = 'No subfolders match a system in your Vantor catalog.'
const ROOT_HINT = 'Pick a folder whose immediate subfolders are your per-system ROM directories.'

/** The mass import: adds the folders of all systems below one root folder to the library. */
export const AutoImport = ({ variant = 'settings', ...props }: AutoImportProps) => (
  <>
    {variant === 'settings' ? <SettingsImport /> : <WelcomeImport {...props} />}
    <SupportedNamesModal />
  </>
)

/**
 * Shows one of four bodies: the invitation to choose a root, the spinner, the table, or the notice
 * that nothing was found. The notice is left out when there is an error, since an empty list then
 * says nothing about the folder.
 */
function SettingsImport() {
  const navigate = useNavigate()
  const autoImport = useAutoImport({
    onStart: () => navigate(PROCESSING_PAGE),
    // The import goes on while the player is on other pages. Its failure must not take him away from there.
    onFailed: () => {
      // Replaces the history entry of the processing page, so that the back button does not return
      // to a page that still speaks of a running import.
      if (window.location.pathname.startsWith(PROCESSING_PAGE)) navigate(AUTO_IMPORT_PAGE, { replace: true })
    },
  })
  const { romsRoot, rows, error, isScanning, rootPick, isBusy } = autoImport
  return (
    <>
      <div className="flex flex-wrap items-start justify-between gap-x-8 gap-y-2">
        <PageHeader
          variant="accent"
          title="Mass import"
          subTitle={
            <>
              {romsRoot === null ? <SupportedNamesButton /> : statusText(autoImport)}
              {romsRoot && <span className="block break-all font-mono text-xs">{romsRoot}</span>}
            </>
          }
        />
        {romsRoot !== null && (
          <div className="flex flex-wrap gap-3">
            <RootButtons {...autoImport} />
            <StartButton {...autoImport} />
          </div>
        )}
      </div>
      {error && <AlertBox type="error" title={error} />}
      {romsRoot === null ? (
        <EmptyState
          className="flex-1"
          picture={<PixelPicture name="cartridge" />}
          title="Choose your ROMs root folder"
          text={ROOT_HINT}
          action={
            <ActionButton disabled={isBusy} onClick={rootPick}>
              <FolderSearch size={17} aria-hidden /> Choose ROMs root
            </ActionButton>
          }
        />
      ) : isScanning ? (
        <Spinner isLate className="py-24" />
      ) : rows.length > 0 ? (
        <AutoImportTable autoImport={autoImport} message="Review them below before starting import." />
      ) : (
        !error && <NoSystems />
      )}
    </>
  )
}

/**
 * Counts folders, not systems: "snes" and "sfc" under one root make two system folders, though the
 * table's heading counts them as one system. With no rows there is no text, because the notice or
 * the error below explains it.
 */
function statusText({ rows, isScanning }: AutoImportState): string | undefined {
  if (isScanning) return 'Scanning subfolders...'
  if (rows.length === 0) return undefined
  return countText(rows.length, 'system folder')
}

/**
 * Until a root has been scanned, a card with the folder button fills the panel; afterwards the
 * table and the buttons take its place. While the import starts, the back button is disabled and
 * the waiting notice offers a way out.
 */
function WelcomeImport({ onBack, onImportQueued }: Pick<AutoImportProps, 'onBack' | 'onImportQueued'>) {
  const navigate = useNavigate()
  const dashboardOpen = () => navigate(DASHBOARD)
  // A function, not a value: it is asked when the import has been queued, which can be long after
  // this render.
  const isShown = useIsShown()
  const autoImport = useAutoImport({
    onQueued: () => {
      // The player may have left the wizard before the import was queued.
      if (isShown()) (onImportQueued ?? dashboardOpen)()
    },
  })
  const { romsRoot, rows, error, isScanning, isBusy, isStartingImport, rootPick } = autoImport
  // Turns false again during a rescan, so the table and its buttons give way to the card, whose
  // footer still names the chosen root.
  const isReady = romsRoot !== null && !isScanning
  return (
    <>
      <TitledPanel
        title={isReady ? undefined : 'Choose your ROMs root folder'}
        subtitle={isReady ? undefined : ROOT_HINT}
      >
        {error && <AlertBox type="error" title={error} />}
        {!isReady && (
          <ActionCard
            title={romsRoot === null ? 'No folder chosen yet' : 'Root folder selected'}
            icon={<Folder size={22} aria-hidden />}
            body={
              <span className="inline-flex items-center gap-1.5">
                <SupportedNamesButton /> <ArrowRight size={14} aria-hidden />
              </span>
            }
            footer={romsRoot}
            actionLabel={isScanning ? 'Scanning' : 'Choose ROMs root'}
            actionIcon={<FolderSearch size={17} aria-hidden />}
            actionDisabled={isBusy}
            onActionClick={rootPick}
          />
        )}
        {isReady && rows.length > 0 && (
          <div className="import-welcome-table">
            <AutoImportTable autoImport={autoImport} message="Review the table below before starting import." />
          </div>
        )}
        {isReady && rows.length === 0 && !error && <NoSystems />}
        {isStartingImport && <ImportWait onLeave={onImportQueued ?? dashboardOpen} />}
        {isReady && (
          <div className="flex flex-wrap justify-end gap-3">
            <RootButtons {...autoImport} />
            <StartButton {...autoImport} />
          </div>
        )}
      </TitledPanel>
      {onBack && <BackButton disabled={isStartingImport} onClick={onBack} />}
    </>
  )
}

/**
 * An empty result has two possible causes. Either no subfolder matches a system, or the systems
 * were never loaded and nothing could match. In the second case the player gets a retry instead of
 * being told that his folders are wrong.
 */
function NoSystems() {
  const { isLoaded, refreshSystems } = useSystemsStore()
  return isLoaded ? (
    <EmptyState picture={<PixelPicture name="lens" />} title={NO_SYSTEMS} action={<SupportedNamesButton />} />
  ) : (
    <LoadFailure title="The systems could not be loaded." onRetry={refreshSystems} />
  )
}

/**
 * Choosing another folder is marked as the main action only while there are no rows, when there is
 * nothing to start. The "|| undefined" is needed because React would write a false data attribute
 * as the text "false", and a selector for the bare attribute would still match it.
 */
const RootButtons = ({ rows, isBusy, isScanning, rootPick, rescan }: AutoImportState) => (
  <>
    <PlainButton data-main-action={rows.length === 0 || undefined} disabled={isBusy} onClick={rootPick}>
      <FolderSearch size={16} aria-hidden /> Choose folder
    </PlainButton>
    <PlainButton disabled={isBusy} onClick={rescan}>
      <RotateCw size={16} aria-hidden /> {isScanning ? 'Scanning' : 'Rescan'}
    </PlainButton>
  </>
)

/**
 * Also locked during a scan, when the rows may be about to change. The loading look depends on the
 * start alone, so a button locked for another reason does not look busy.
 */
const StartButton = ({ canStartImport, isScanning, isStartingImport, importStart }: AutoImportState) => (
  <ActionButton loading={isStartingImport} disabled={!canStartImport || isScanning} onClick={importStart}>
    {isStartingImport ? 'Starting import...' : 'Start import'}
  </ActionButton>
)
