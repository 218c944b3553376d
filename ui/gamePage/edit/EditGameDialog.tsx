/*
 * Loads a game and lets the player edit it in tabs, with one form shared by the tabs for info,
 * controls and files. Until the records are there, a small panel shows a spinner or the failure.
 * After that the loaded dialog builds its tabs from the records, and the tabs report back to the
 * edited game, which applies, reloads or gives up the records. Text in the form waits for Save,
 * whereas matches and pictures go their own way through callbacks. Closing passes through a check
 * that can refuse while a save runs or changes are pending.
 */
import { type FormEvent, type ReactNode, type Ref, useEffect, useImperativeHandle, useState } from 'react'
import { FormProvider } from 'react-hook-form'
import type { Id, UserGame } from '../../../common/records'
import { GameMetaLine, userGameDisplayTitle } from '../../game/gameTitles'
import { isFocusSteered } from '../../input/focusSteering'
import { AlertBox } from '../../kit/AlertBox'
import { toastSuccess } from '../../kit/AppToasts'
import { ActionButton, PlainButton } from '../../kit/ComponentKit'
import { ConfirmDialog } from '../../kit/dialog/ConfirmDialog'
import { LoadFailure } from '../../kit/LoadFailure'
import { ModalPanel } from '../../kit/ModalPanel'
import { Spinner } from '../../kit/Spinner'
import { type VerticalTab, VerticalTabs } from '../../kit/VerticalTabs'
import type { GameRecords } from '../../state/gameDetails/gameRecords'
import { useArtworkPickerStore } from './artwork/ArtworkPickerStore'
import { ArtworkSlotPicker } from './artwork/ArtworkSlotPicker'
import { MediaAssetsTab } from './assets/MediaAssetsTab'
import { CatalogMatchTab } from './CatalogMatchTab'
import { ControlsTab } from './ControlsTab'
import type { EditGameModalProps } from './EditGameModal'
import { GameFilesTab } from './GameFilesTab'
import { RetroAchievementsTab } from './RetroAchievementsTab'
import { TitlesTab } from './TitlesTab'
import { type EditedGame, useEditedGame } from './useEditedGame'
import { useGameSettings } from './useGameSettings'
import { useResearch } from './useResearch'
import { VideoTab } from './VideoTab'
import './edit.css'

/**
 * The id is declared anew because it is required here: the modal mounts this dialog only when it
 * has one.
 */
interface EditGameDialogProps extends Omit<EditGameModalProps, 'isOpen' | 'gameId' | 'initialTabId'> {
  gameId: Id
  initialTabId?: string
  /** Gets the question whether the dialog may close now. */
  mayCloseRef: Ref<() => boolean>
}

export default function EditGameDialog({
  gameId,
  initialTabId,
  mayCloseRef,
  onMoved,
  ...handlers
}: EditGameDialogProps) {
  const { onClose } = handlers
  // The rest props carry onClose and the handlers for updates and lost ownership. onMoved is kept
  // out of them since the catalogue tab calls it directly.
  const edited = useEditedGame({ gameId, ...handlers })
  useArtworkSession(gameId, edited.userGameApply)

  const { value, isLoading, error, retry } = edited
  // The value is tested before loading and error. While it is there, LoadedGame stays mounted
  // together with what was typed, whatever the other two say.
  if (value)
    return (
      <LoadedGame
        records={value}
        edited={edited}
        initialTabId={initialTabId}
        mayCloseRef={mayCloseRef}
        onMoved={onMoved}
        onClose={onClose}
      />
    )
  return (
    <ModalPanel
      label="Edit Game"
      onClose={onClose}
      footer={
        <Footer>
          <PlainButton onClick={onClose}>Close</PlainButton>
        </Footer>
      }
    >
      {isLoading ? (
        <Spinner isLate className="h-full" />
      ) : (
        <LoadFailure className="h-full" title="Could not load game." text={error ?? null} onRetry={retry} />
      )}
    </ModalPanel>
  )
}

/** The three picture tabs share what was searched and found. */
function useArtworkSession(gameId: Id, onUserGameUpdated: (userGame: UserGame) => void) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the session is that of the game.
  useEffect(() => {
    // The session keeps the callback of the render in which the game was set, as a later one does
    // not run the effect again. The cleanup resets the session both when the game changes and when
    // the dialog goes.
    void useArtworkPickerStore.getState().initializeSession({ gameId, onUserGameUpdated })
    return () => useArtworkPickerStore.getState().resetSession()
  }, [gameId])
}

/** Keys and gamepad start at the list of tabs, not at the button that closes the dialog. */
function useTabFocus() {
  useEffect(() => {
    const tab = document.querySelector<HTMLElement>('.edit-nav [aria-current]')
    // Focus moves only if it still rests on the dialog element itself, so a field that already has
    // it keeps it. Without a current tab the comparison is with undefined and fails.
    const isDialogFocused = document.activeElement === tab?.closest('[role="dialog"]')
    if (isDialogFocused && isFocusSteered()) tab?.focus({ focusVisible: true } as FocusOptions)
  }, [])
}

interface LoadedGameProps extends Pick<EditGameDialogProps, 'initialTabId' | 'mayCloseRef' | 'onMoved' | 'onClose'> {
  records: GameRecords
  edited: EditedGame
}

function LoadedGame({ records, edited, initialTabId, mayCloseRef, onMoved, onClose }: LoadedGameProps) {
  const { game, userGame } = records
  useTabFocus()
  const settings = useGameSettings(records, edited.userGameApply)
  const research = useResearch(game, edited.gameApply)
  const hasFiles = Boolean(userGame?.userFiles.length)
  // A missingText of null means that nothing is missing. Any text disables the Save button and
  // takes the place of "Unsaved changes" in the footer.
  const { isSaving, isChanged, missingText } = settings
  const [isAsking, setIsAsking] = useState(false)
  // Setting state while rendering makes React render again at once, and the condition is then
  // false, so there is no loop. It takes the question away as soon as nothing is left to discard,
  // for example after the typed text has been put back.
  if (isAsking && !isChanged) setIsAsking(false)
  // Answers whether closing may go on and, as a side effect, opens the question when it may not
  // because of changes. Changed fields give false and a question; unchanged ones give true and
  // none.
  const mayClose = () => {
    // What is being saved can no longer be discarded. The dialog can be closed once the save has ended.
    if (isSaving) return false
    setIsAsking(isChanged)
    return !isChanged
  }
  // Without a dependency list the ref gets a new function after each render. The modal outside
  // thus asks with the current isSaving and isChanged, not with those of the first render.
  useImperativeHandle(mayCloseRef, () => mayClose)

  /** Enter in a field saves. */
  const form = (fields: ReactNode) => (
    <form
      className="edit-tab"
      onSubmit={(event: FormEvent) => {
        // Stops the browser from loading the page anew on submit. The hidden submit button is
        // needed since the visible Save stands in the footer outside this form, and browsers do
        // not submit a form of several text fields on Enter without one.
        event.preventDefault()
        void settings.save()
      }}
    >
      {fields}
      <button type="submit" hidden aria-hidden />
    </form>
  )
  // The key keeps the bodies of different tabs apart. The three picture tabs use the same
  // component, and without keys React could carry the state of one over to the next.
  const tab = (id: string, title: string, body: ReactNode): VerticalTab => ({
    id,
    title,
    anchor: `game-settings-${id}`,
    body: <div key={id}>{body}</div>,
  })
  // Controls, files, match and achievements need files in the library, so they are left out for a
  // game without any. A caller's initial tab id may then name a tab that is not in the list.
  const tabs = [
    tab(
      'titles',
      'Info',
      form(<TitlesTab game={game} userGame={userGame} research={research} isSaving={isSaving} hasFiles={hasFiles} />),
    ),
    ...(userGame && hasFiles
      ? [
          tab('controls', 'Controls', form(<ControlsTab game={game} userGame={userGame} />)),
          tab('files', 'Game files', form(<GameFilesTab />)),
          tab(
            'catalog',
            'Catalog match',
            <CatalogMatchTab
              game={game}
              userGame={userGame}
              onMatched={(file) => {
                // The file arrives with its new gameId. Matched from 'game' to 'other' it counts
                // as a different entry, while a file matched to 'game' itself reads as plainly
                // matched.
                const isOther = file.gameId !== game.id
                toastSuccess(isOther ? 'Game rematched to a different catalog entry' : 'Game matched')
                // The move is reported only once the refresh says that the game is gone. While
                // other files still belong to it, the dialog stays with this game.
                void edited.userGameRefresh().then(({ isGone }) => isGone && onMoved?.(file))
              }}
              onUnmatched={() => {
                toastSuccess('Unmatched from catalog')
                void edited.userGameRefresh()
              }}
              onUnmatchedAll={edited.ownershipLose}
              onRefresh={edited.userGameRefresh}
            />,
          ),
          tab(
            'retroachievements',
            'RetroAchievements',
            <RetroAchievementsTab game={game} onLinked={edited.recordsReload} />,
          ),
        ]
      : []),
    tab(
      'media',
      'Assets',
      <MediaAssetsTab
        game={game}
        onSynced={edited.recordsReload}
        // Closing the dialog would lose what the player has typed in the other tabs.
        onConfirmSyncComplete={() => isChanged || onClose()}
      />,
    ),
    tab('video', 'Video', <VideoTab game={game} onSynced={edited.recordsReload} />),
    ...(['cover', 'logo', 'background'] as const).map((variant) =>
      tab(
        variant === 'cover' ? 'front-cover' : variant,
        ARTWORK_TITLES[variant],
        <ArtworkSlotPicker variant={variant} gameId={game.id} onApplied={edited.recordsReload} />,
      ),
    ),
  ]

  // The form provider stands around the whole panel, so the values belong to the dialog and not to
  // a tab: typed text outlives a change of tabs.
  return (
    <FormProvider {...settings.form}>
      <ModalPanel
        label="Edit Game"
        title={userGameDisplayTitle(game, userGame)}
        meta={<GameMetaLine game={game} />}
        onClose={() => mayClose() && onClose()}
        bodyClassName="edit-body"
        footer={
          hasFiles ? (
            <Footer note={isChanged && (missingText ?? 'Unsaved changes')}>
              <PlainButton disabled={isSaving} onClick={onClose}>
                Cancel
              </PlainButton>
              <ActionButton disabled={!isChanged || missingText !== null} loading={isSaving} onClick={settings.save}>
                {isSaving && <Spinner size={16} />}
                Save
              </ActionButton>
            </Footer>
          ) : (
            <Footer>
              <PlainButton disabled={isSaving} onClick={onClose}>
                Close
              </PlainButton>
            </Footer>
          )
        }
      >
        {!hasFiles && (
          <div className="border-line border-b px-6 py-4">
            <AlertBox
              type="warning"
              title="Game not in your library"
              message="File settings and title overrides are unavailable until this game is added to your library, but you can still manage media and artwork."
            />
          </div>
        )}
        <VerticalTabs
          tabs={tabs}
          initialActiveTabId={initialTabId}
          className="edit-tabs"
          navClassName="edit-nav"
          bodyClassName="edit-tab-body"
        />
      </ModalPanel>
      <ConfirmDialog
        isOpen={isAsking}
        title="Discard your changes?"
        message="What you have changed here is not saved yet."
        confirmLabel="Discard"
        isWorking={false}
        onConfirm={onClose}
        onClose={() => setIsAsking(false)}
      />
    </FormProvider>
  )
}

const ARTWORK_TITLES = { cover: 'Front Cover', logo: 'Logo', background: 'Background' }

/**
 * A note of false, as passed when nothing has changed, renders no paragraph.
 */
const Footer = ({ note, children }: { note?: ReactNode; children: ReactNode }) => (
  <footer className="edit-footer">
    {note && <p className="edit-note">{note}</p>}
    {children}
  </footer>
)
