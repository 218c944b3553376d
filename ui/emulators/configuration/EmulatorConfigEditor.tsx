/*
 * Loads the list of settings files for an owner and shows one editor card for each. The kind of
 * emulator picks the card: one works on a disk file and its cloud copy, the other on the cloud
 * copy alone. Both report the id of the copy through `onOverride`, and that id decides whether a
 * reset is offered. For a core, the folder of its saves can be chosen too.
 */
import type { FileResult } from '../../../common/channel/fileSystem'
import type { Id } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { EmptyState } from '../../kit/EmptyState'
import { Spinner } from '../../kit/Spinner'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { isVantorWebEmulator, isWebEmulator } from '../emulatorKinds'
import { PathField } from '../paths/PathField'
import { type ConfigContent, ConfigFileEditor } from './ConfigFileEditor'
import {
  type ConfigOwner,
  configDefaultGet,
  overrideDelete,
  overrideGet,
  overrideStore,
  overrideText,
} from './cloudConfig'
import { type ConfigFile, configFilesSync, useConfigFiles } from './useConfigFiles'
import { WebCoreQuickSettings } from './WebCoreQuickSettings'

/**
 * The settings files of an emulator or of one of its cores. Files on the disk have a copy in the cloud; the in-app
 * emulator has only the copy.
 */
export function EmulatorConfigEditor(owner: ConfigOwner) {
  const { found, overrideIdSet } = useConfigFiles(owner)
  if (!found) return <Spinner size={24} isLate className="py-16" />
  const { files, isUnknown, overrideIds, savesFolder } = found
  // Checked before the empty list, so an emulator that still needs permission is not reported as
  // having no files.
  if (isUnknown)
    return (
      <EmptyState
        title={`Vantor does not know ${owner.userEmulator.emulator?.title || 'this emulator'} on this computer yet`}
        text="Its settings are neither shown nor changed until you have allowed it. Start the emulator or one of its games, and allow it when Vantor asks."
      />
    )
  if (files.length === 0)
    return <EmptyState title="No config files found" text="Config files for this emulator could not be detected" />
  const Card = isWebEmulator(owner.userEmulator) ? CloudFile : DiskFile
  return (
    <div className="flex flex-col gap-4">
      {owner.userEmulatorCore && isVantorWebEmulator(owner.userEmulator) && (
        <WebCoreQuickSettings userEmulator={owner.userEmulator} userEmulatorCore={owner.userEmulatorCore} />
      )}
      {owner.userEmulatorCore && <CoreSavesFolder {...owner} folderDefault={savesFolder} />}
      {files.map((file) => (
        <Card
          key={file.path}
          owner={owner}
          file={file}
          overrideId={overrideIds[file.path]}
          onOverride={(id) => overrideIdSet(file.path, id)}
        />
      ))}
    </div>
  )
}

interface FileCardProps {
  owner: ConfigOwner
  file: ConfigFile
  /** The id of the file's copy in the cloud. Without a copy there is nothing to reset. */
  overrideId?: Id | null
  onOverride: (id: Id | null) => void
}

/** Turns a thrown error into a result record, which the editor shows. */
const resultOf = async (action: () => Promise<FileResult>): Promise<FileResult> => {
  // The `await` below is needed: a promise returned without it would reject outside this `try`,
  // and the error would escape.
  try {
    return await action()
  } catch (error) {
    return { success: false, error: ipcErrorMessage(error) }
  }
}

function DiskFile({ owner, file: { path, fileName }, overrideId, onOverride }: FileCardProps) {
  // The order matters. The default text is fetched first, so a missing template or a failed
  // download leaves both the cloud copy and the disk file as they were. The file is rewritten
  // last, after the copy is gone.
  const reset = async () => {
    const text = await configDefaultGet(owner.userEmulator, fileName)
    if (text === null)
      return { success: false, error: 'No default template is available for this file in the library.' }
    await overrideDelete(owner, fileName)
    // Reported before the disk is touched, because the copy no longer exists even if rewriting the
    // file then fails.
    onOverride(null)
    return ipc.apiEmulator.configFileReset(path, text)
  }
  return (
    <ConfigFileEditor
      configPath={path}
      draftKey={path}
      onSave={async (isSaved) => {
        // Syncs only after a successful save; otherwise `id` is `false`. A sync that yields no id
        // for this path leaves the known one in place.
        const id = isSaved && (await configFilesSync(owner, path))[path]
        if (id) onOverride(id)
      }}
      onResetContent={overrideId ? () => resultOf(reset) : undefined}
    />
  )
}

function CloudFile({ owner, file: { path, fileName }, overrideId, onOverride }: FileCardProps) {
  // Looks for text in order: the stored copy, then the catalogue's default for an emulator, then
  // nothing. A copy with blank text and no JSON values counts as having no text, yet its id is
  // still reported, so it can be reset.
  const contentGet = async (): Promise<ConfigContent> => {
    const override = await overrideGet(owner, fileName)
    onOverride(override?.id ?? null)
    const content = override ? overrideText(override) : ''
    if (content) return { content, parsed: (override?.contentJson ?? null) as ConfigContent['parsed'], exists: true }
    // The catalogue has default settings for emulators, not for the options of a core.
    const text = owner.userEmulatorCore ? '' : await configDefaultGet(owner.userEmulator, fileName)
    // A core without a copy gives an empty text that counts as existing. An emulator without a
    // default gives `null`, which becomes an empty text with `exists: false`.
    return { content: text ?? '', parsed: null, exists: text !== null }
  }
  // Deleting is enough, as there is no disk file to rewrite: the next `contentGet` finds no copy,
  // falls back to the default and reports the id as `null`.
  const reset = async () => {
    await overrideDelete(owner, fileName)
    return { success: true }
  }
  // The draft key includes the owner, since different cores can have the same path. Without a core
  // its place stays empty, as in `7,,path`.
  return (
    <ConfigFileEditor
      configPath={path}
      draftKey={[owner.userEmulator.id, owner.userEmulatorCore?.id, path].join()}
      hidePath
      onRefreshContent={contentGet}
      onSaveContent={({ rawContent }) =>
        resultOf(async () => {
          // Passing on the new id makes the reset available right after the first save.
          onOverride(await overrideStore(owner, fileName, rawContent))
          return { success: true }
        })
      }
      onResetContent={overrideId ? () => resultOf(reset) : undefined}
    />
  )
}

/** The folder in which the emulator keeps the saves of one core. */
function CoreSavesFolder({ userEmulator, userEmulatorCore, folderDefault }: ConfigOwner & { folderDefault?: string }) {
  const [isBusy, run] = useBusyAction()
  // An empty stored path counts as unset and gives way to the default folder.
  const folder = userEmulatorCore?.pathSaves || folderDefault
  const browse = async () => {
    const defaultPath = folder || userEmulator.pathData || `${await ipc.apiApp.appPathGet('userData')}/emulators`
    const chosen = await ipc.apiFileSystem.folderSelectDialog({ title: 'Select Saves Path', defaultPath })
    // A cancelled dialog changes nothing.
    if (!chosen) return
    const changes = { pathSaves: chosen.folderPath }
    // Throws when the service refuses the change, so the store is synced only after an accepted
    // update. The `!` relies on the editor showing this section only for a core.
    serviceAnswerOrThrow(await ipc.apiVantor.userEmulatorCoreUpdate(userEmulatorCore!.id, changes))
    await useUserEmulatorStore.getState().syncAfterInstall()
  }
  return (
    <section className="kit-card p-5">
      <PathField label="Saves path" value={folder} disabled={isBusy} onBrowse={() => run(browse)} />
    </section>
  )
}
