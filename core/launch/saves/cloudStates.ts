// The save states of the cloud: what they are called here, and how they get there and back.
import { utimes } from 'node:fs/promises'
import { extname } from 'node:path'
import type { UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow, isServiceFailure, type ServiceAnswer } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { fileDownloadTo } from '../../files/fileDownload'
import { isFileName } from '../../files/folders/isFileName'
import { isSameName, storableNameOf } from '../../files/folders/storableName'
import type { CloudSave } from './CloudSaves'
import type { GameSlot, StateSlot } from './SavePlace'
import type { SaveContent } from './saveFiles'
import { romNameOf } from './saveSet'

/**
 * Every saving of a slot makes another entry in the cloud, and those of all slots are listed together: in a short list,
 * one slot that is used often would hide the others.
 */
export const STATES_LIMIT = 100

/**
 * Whether the emulator makes save states with such a name. The cloud's names count only then: written into the folder that
 * a stored setting names, `update.desktop` could be a program that starts at login.
 */
export const isStateFileName = (name: string, extensions: readonly string[]): boolean =>
  isFileName(storableNameOf(name)) && extensions.includes(extname(name))

/** How a state of the cloud is called here: after the game's file, which can have another name on the computer that made it. */
export function stateNameHereGet(fileName: string, userFile: GameSlot['userFile']): string {
  const nameHere = romNameOf(userFile) + extname(fileName)
  // Without a hash, only the name says that it is the same game.
  return userFile.fileHash || isSameName(fileName, nameHere) ? nameHere : storableNameOf(fileName)
}

export const stateTimeOf = ({ createdAt }: Pick<UserFileState, 'createdAt'>) => utcTimeRead(createdAt).getTime()

/** The cloud has no field for the core that has made a state, so the name tells it: `Hero.gambatte_libretro.state1`. */
const CORE_IN_NAME = /\.([^.]+_libretro)(\.[^.]+)$/

export const cloudNameOf = ({ fileName, core }: StateSlot) =>
  core ? fileName.replace(/(\.[^.]+)$/, `.${core}$1`) : fileName

/**
 * Of the cloud's states of a game, those that a core can read, without its name in theirs. One whose core nobody knows counts
 * only while there is none of this core in its slot, which it could replace with something unreadable.
 */
export function statesOfCore<State extends Pick<UserFileState, 'fileName'>>(states: State[], core?: string): State[] {
  const isOwn = ({ fileName }: State) => CORE_IN_NAME.exec(fileName)?.[1] === core
  const own = core ? states.filter(isOwn) : []
  const slots = new Set(own.map(({ fileName }) => extname(fileName)))
  return states
    .filter((state) => (CORE_IN_NAME.test(state.fileName) ? isOwn(state) : !slots.has(extname(state.fileName))))
    .map((state) => ({ ...state, fileName: state.fileName.replace(CORE_IN_NAME, '$2') }))
}

/** What the cloud has of one state, the newest first. */
export async function statesGet(
  apiVantor: Pick<VantorApi, 'userFileStatesGet'>,
  { userFile, fileName, os, core }: StateSlot,
): Promise<CloudSave[]> {
  const query = { userFileId: userFile.id, os, limit: STATES_LIMIT }
  const answer = await apiVantor.userFileStatesGet(query)
  const states = apiListOrThrow<UserFileState>(answer, 'Could not list the save states.')
  return statesOf(statesOfCore(states, core), { userFile, fileName })
}

/** Those of one state, the newest first. */
export const statesOf = (states: UserFileState[], { userFile, fileName }: Pick<StateSlot, 'userFile' | 'fileName'>) =>
  states
    .filter((state) => state.urlState && stateNameHereGet(state.fileName, userFile) === fileName)
    .sort((a, b) => stateTimeOf(b) - stateTimeOf(a))
    .map(
      ({ id, urlState, computerName, createdAt }): CloudSave => ({
        id,
        urlSave: urlState,
        kind: 'RAW',
        fileName,
        computerName,
        createdAt,
        // The service does not tell the size of save states.
        size: 0,
      }),
    )

/** Returns the service's refusal, which `userFileStateCreate` throws. */
export async function stateSend(
  apiVantor: Pick<VantorApi, 'userFileStateCreate'>,
  slot: StateSlot,
  save: SaveContent,
): Promise<ServiceAnswer<Pick<UserFileState, 'id' | 'createdAt'>>> {
  const { userFile, os } = slot
  const { id: fileId, systemCode } = userFile
  const content =
    'path' in save
      ? { statePath: save.path, thumbPath: save.thumbPath }
      : { stateBase64: save.bytes.toString('base64') }
  try {
    return await apiVantor.userFileStateCreate({ fileId, systemCode, fileName: cloudNameOf(slot), os, ...content })
  } catch (error) {
    const { cause, message } = error as Error
    if (cause === undefined) throw error
    return isServiceFailure(cause) ? cause : { statusCode: 500, message }
  }
}

/** The file gets the time of the cloud's state, or it would count as newer and go up again after play. */
export async function stateDownload(
  { urlState, createdAt }: Pick<UserFileState, 'urlState' | 'createdAt'>,
  path: string,
  options?: { standstillMs?: number },
) {
  await fileDownloadTo(urlState, path, options)
  const time = utcTimeRead(createdAt)
  if (!Number.isNaN(time.getTime())) await utimes(path, time, time)
}
