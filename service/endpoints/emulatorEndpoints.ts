/*
 * Keeps the emulators, emulator cores and changed emulator files that a player has set up, per
 * computer. Records are looked up through the account, so those of other players are treated as
 * not found. Adding something that is already there updates it under its old id. Where a change
 * can affect which emulator or core starts games, launcherChoicesUpdate runs after the records are
 * written or removed, so that it works on the new state.
 */
import type { IniTemplateType, OsType } from '../../common/enumerations'
import type { UserEmulatorFileOverride } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound } from '../http/Refusal'
import { changesSent } from '../http/Values'
import { idNew } from '../store/ids'
import { ownerOmit } from '../store/ownerOmit'
import { emulatorFilesGet, userEmulatorsGet } from './emulators'
import { launcherChoicesUpdate } from './launcherChoices'

/**
 * Fields that a PUT can clear: sent without text, they become null.
 */
const EMULATOR_FIELDS = ['path', 'pathData', 'pathBios', 'pathSaves', 'pathCores', 'biosStatus', 'exe'] as const

/**
 * A missing emulator and one of another account give the same answer, so a caller cannot tell
 * which it was. Callers rely on the throw and use the result unchecked.
 */
function ownEmulator({ store, account }: ServiceCall, id: string) {
  const userEmulator = store.get('userEmulator', id)
  if (userEmulator?.accountId !== account.id) throw notFound('Emulator')
  return userEmulator
}

function ownCore({ store, account }: ServiceCall, id: string) {
  const core = store.get('userEmulatorCore', id)
  if (core?.accountId !== account.id) throw notFound('Core')
  return core
}

/** A known core that is sent again keeps what the call leaves out. */
function coreStore(call: ServiceCall) {
  const { store, account, body, os } = call
  const userEmulator = ownEmulator(call, body.textRequired('userEmulatorId'))
  const coreId = body.textRequired('coreId')
  // A core is known by its emulator record and coreId, so each emulator holds its own copy.
  const known = store.first('userEmulatorCore', { userEmulatorId: userEmulator.id, coreId })
  // Three cases: left out keeps the fallback, sent without text becomes null, and anything else is
  // stored. This lets callers clear a path, which a plain ?? could not do.
  const optional = (name: string, fallback: string | null) => (body.has(name) ? (body.text(name) ?? null) : fallback)
  // The primary flag can only be raised here; a known primary core stays so until a PUT says
  // otherwise. Moreover, a missing path becomes an empty string, while the optional paths become
  // null.
  const record = {
    id: known?.id ?? idNew(),
    accountId: account.id,
    computerName: userEmulator.computerName,
    emulatorId: body.text('emulatorId') ?? userEmulator.emulatorId,
    userEmulatorId: userEmulator.id,
    coreId,
    os: os ?? known?.os ?? userEmulator.os,
    path: body.text('path') ?? known?.path ?? '',
    pathCore: optional('pathCore', known?.pathCore ?? null),
    pathSaves: optional('pathSaves', known?.pathSaves ?? null),
    installedPackageRevision: body.number('installedPackageRevision') ?? known?.installedPackageRevision ?? 0,
    primary: body.flag('primary') || (known?.primary ?? false),
  }
  store.put('userEmulatorCore', record)
  // Named only if this call asked for it, not when the core was primary before.
  const primaryId = body.flag('primary') ? record.id : undefined
  launcherChoicesUpdate(store, account.id, userEmulator.computerName, primaryId)
  return ownerOmit(record)
}

export const emulatorEndpoints = [
  endpoint('GET /account/emulators', userEmulatorsGet),

  endpoint('POST /account/emulators', ({ store, account, body, os = 'LINUX', computerName = '' }) => {
    const emulatorId = body.textRequired('emulatorId')
    const path = body.textRequired('path')
    const emulator = store.get('emulator', emulatorId)
    if (!emulator) throw notFound('Emulator')
    // The path is part of the key: the same emulator at a second path becomes a second record,
    // while the same path again updates the first.
    const known = store.first('userEmulator', { accountId: account.id, computerName, emulatorId, path })
    // Here a missing text falls back on the known value, so these paths cannot be cleared by
    // adding the emulator again; the PUT does that.
    const optional = (name: 'pathData' | 'pathSaves' | 'pathBios') => body.text(name) ?? known?.[name] ?? null
    // Primary, biosStatus and pathCores are not read from the body, so adding an emulator again
    // does not disturb them.
    const record = {
      id: known?.id ?? idNew(),
      accountId: account.id,
      emulatorId,
      os,
      computerName,
      exe: body.text('exe') ?? known?.exe ?? emulator.exe,
      primary: known?.primary ?? false,
      biosStatus: known?.biosStatus ?? ('NOT_CHECKED' as const),
      path,
      pathData: optional('pathData'),
      pathSaves: optional('pathSaves'),
      pathBios: optional('pathBios'),
      pathCores: known?.pathCores ?? null,
    }
    store.put('userEmulator', record)
    launcherChoicesUpdate(store, account.id, computerName)
    return ownerOmit(record)
  }),

  endpoint('PUT /account/emulators/{userEmulatorId}', (call) => {
    const { store, account, body, params } = call
    const userEmulator = ownEmulator(call, params.userEmulatorId)
    const changes = changesSent(body.all, 'emulatorId')
    // Asking body.has first separates a field sent empty, which becomes null, from one left out,
    // which is not touched.
    for (const field of EMULATOR_FIELDS) if (body.has(field)) changes[field] = body.text(field) ?? null
    const primary = body.flag('primary')
    // The flag is written on every call and, coming last, wins over the same name in changes.
    const changed = store.change('userEmulator', userEmulator, { ...changes, primary })
    if (primary) launcherChoicesUpdate(store, account.id, userEmulator.computerName, userEmulator.id)
    return ownerOmit(changed)
  }),

  endpoint('DELETE /account/emulators/{userEmulatorId}', (call) => {
    const { store, account, params } = call
    // The computer name is taken out now because it is still needed once the record is gone.
    const { id, computerName } = ownEmulator(call, params.userEmulatorId)
    store.remove('userEmulator', id)
    store.removeWhere('userEmulatorCore', { userEmulatorId: id })
    // File overrides of the emulator's cores go as well, since they also carry the emulator's id.
    store.removeWhere('userEmulatorFileOverride', { userEmulatorId: id })
    launcherChoicesUpdate(store, account.id, computerName)
    return { id }
  }),

  endpoint('POST /account/cores', coreStore),

  endpoint('PUT /account/cores/{userEmulatorCoreId}', (call) => {
    const { store, account, body, params } = call
    const core = ownCore(call, params.userEmulatorCoreId)
    const primary = body.flag('primary')
    // Undefined when left out, null when sent without text. It is spread after changes, so this
    // value counts.
    const pathSaves = body.has('pathSaves') ? (body.text('pathSaves') ?? null) : undefined
    const changes = changesSent(body.all, 'emulatorId', 'userEmulatorId', 'coreId')
    const changed = store.change('userEmulatorCore', core, { ...changes, primary, pathSaves })
    if (primary) launcherChoicesUpdate(store, account.id, core.computerName, core.id)
    return ownerOmit(changed)
  }),

  endpoint('DELETE /account/emulators/cores/{userEmulatorCoreId}', (call) => {
    const { store, account, params } = call
    const { id, computerName } = ownCore(call, params.userEmulatorCoreId)
    store.remove('userEmulatorCore', id)
    // Only files of this core are removed; those of the emulator itself have no core id and stay.
    store.removeWhere('userEmulatorFileOverride', { userEmulatorCoreId: id })
    launcherChoicesUpdate(store, account.id, computerName)
    return { id }
  }),

  endpoint('GET /account/emulators/{emulatorId}/files', ({ store, query, params, addresses }) => {
    // The id is that of the general emulator, not of a player's own record as in the PUT and
    // DELETE.
    const emulator = store.get('emulator', params.emulatorId)
    if (!emulator) throw notFound('Emulator')
    const os = query.text('os')
    const type = query.text('type')
    // A filter that is missing or empty lets all files through; given both, a file has to match
    // both.
    return emulatorFilesGet(emulator, addresses).filter(
      (file) => (!os || file.os === os) && (!type || file.type === type),
    )
  }),

  endpoint('GET /account/user-emulator-files', ({ store, account, computerName, query }) => {
    const fileKey = query.text('fileKey')?.toLowerCase()
    const data = store
      .find('userEmulatorFileOverride', {
        accountId: account.id,
        computerName,
        userEmulatorId: query.text('userEmulatorId'),
        userEmulatorCoreId: query.text('userEmulatorCoreId'),
        os: query.text('os'),
      })
      .filter((file) => !fileKey || file.fileKey.toLowerCase() === fileKey)
      // Callers take the first match, and the emulator's own file goes before those of its cores.
      .sort((a, b) => Number(!!a.userEmulatorCoreId) - Number(!!b.userEmulatorCoreId))
      .map(ownerOmit)
    return { data, total: data.length }
  }),

  endpoint('PUT /account/user-emulator-files/upsert', (call) => {
    const { store, account, body, computerName = '', os } = call
    const userEmulator = ownEmulator(call, body.textRequired('userEmulatorId'))
    const fileKey = body.textRequired('fileKey')
    // Null stands for the emulator's own file. It is part of the search below, so the file of a
    // core and that of its emulator are kept apart.
    const userEmulatorCoreId = body.text('userEmulatorCoreId') ?? null
    const systemCode = (body.text('systemCode') ?? null) as UserEmulatorFileOverride['systemCode']
    const known = store
      .find('userEmulatorFileOverride', {
        userEmulatorId: userEmulator.id,
        userEmulatorCoreId,
        computerName,
        systemCode,
      })
      // Callers may write the file name in any case.
      .find((file) => file.fileKey.toLowerCase() === fileKey.toLowerCase())
    // The sent values come first, so the fields below win: a caller cannot choose the id or the
    // account. The type falls back on the known record, but content and contentJson do not: left
    // out, they become an empty string and null.
    const record = {
      ...changesSent(body.all),
      id: known?.id ?? idNew(),
      accountId: account.id,
      userEmulatorId: userEmulator.id,
      userEmulatorCoreId,
      computerName,
      systemCode,
      os: os ?? (userEmulator.os as OsType),
      type: (body.text('type') ?? known?.type ?? 'INI_DEFAULT') as IniTemplateType,
      fileKey,
      content: body.text('content') ?? '',
      contentJson: body.record('contentJson') ?? null,
    }
    return ownerOmit(store.put('userEmulatorFileOverride', record))
  }),

  endpoint('DELETE /account/user-emulator-files/{overrideId}', ({ store, account, params }) => {
    const file = store.get('userEmulatorFileOverride', params.overrideId)
    if (file?.accountId !== account.id) throw notFound('File')
    store.remove('userEmulatorFileOverride', file.id)
    return { id: file.id }
  }),
]
