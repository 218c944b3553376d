/*
 * Maps the operations on save states, save files, emulator saves and file data to their HTTP
 * calls. There is one table for each channel type, so each group can be served by a client of its
 * own. Updates send a record and deletions only the id in the path.
 */
import type {
  UserEmulatorSavesCalls,
  UserFileDataCalls,
  UserFileSavesCalls,
  UserFileStatesCalls,
} from '../../../common/channel/saves'
import { fileStatesTrim } from './listTrims'
import { serviceTable } from './ServiceRow'

/**
 * The list comes back without `urlState`, and `userFile` keeps at most its game's id and title.
 * Code that needs more cannot take it from this list.
 */
export const fileStatesTable = serviceTable<UserFileStatesCalls>()({
  userFileStatesListGet: { call: 'GET /account/file-states', sends: 'record', trims: fileStatesTrim },
  userFileStateUpdate: { call: 'PUT /account/file-states/{stateId}', sends: 'record' },
  userFileStateDelete: { call: 'DELETE /account/file-states/{stateId}' },
})

export const fileSavesTable = serviceTable<UserFileSavesCalls>()({
  userFileSavesGet: { call: 'GET /account/file-saves', sends: 'record' },
  userFileSaveUpdate: { call: 'PUT /account/file-saves/{saveId}', sends: 'record' },
  userFileSaveDelete: { call: 'DELETE /account/file-saves/{saveId}' },
})

export const emulatorSavesTable = serviceTable<UserEmulatorSavesCalls>()({
  userEmulatorSavesGet: { call: 'GET /account/emulator-saves', sends: 'record' },
  userEmulatorSaveUpdate: { call: 'PUT /account/emulator-saves/{saveId}', sends: 'record' },
  userEmulatorSaveDelete: { call: 'DELETE /account/emulator-saves/{saveId}' },
})

export const fileDataTable = serviceTable<UserFileDataCalls>()({
  userFileDataPut: { call: 'PUT /account/file-data/{userFileId}', sends: 'record' },
  userFileDataDelete: { call: 'DELETE /account/file-data/{userFileId}' },
})
