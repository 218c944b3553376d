/*
 * Keeps one record of the installed program per account and computer. PUT creates or updates the
 * record of the calling computer and notes a version change in `isNew`; GET lists the account's
 * records with that computer first and clears the mark.
 */
import type { AppRecord } from '../../common/records'
import { endpoint } from '../http/endpoint'
import { idNew } from '../store/ids'
import { ownerOmit } from '../store/ownerOmit'

export const appEndpoints = [
  endpoint('GET /account/apps', ({ account, computerName, store }) => {
    const records = store.find('appRecord', { accountId: account.id })
    const own = records.find((record) => record.computerName === computerName)
    // The program opens the release notes whenever `isNew` is true and never resets it, so it is reported only once.
    if (own?.isNew) store.change('appRecord', own, { isNew: false })
    const sorted = own ? [own, ...records.filter((record) => record !== own)] : records
    return { results: sorted.map(ownerOmit) }
  }),

  endpoint('PUT /account/apps', ({ account, body, computerName = '', store }) => {
    const known = store.first('appRecord', { accountId: account.id, computerName })
    const sent = body.all as Partial<AppRecord>
    if (!known) {
      const settings = { appSettings: {}, gamesMenuStates: {} }
      const base = { version: '', pathInstall: '', ip: null, os: 'LINUX' as const, settings }
      // The order of the spreads matters: sent values replace the defaults, but cannot replace the
      // id, the owner, the computer or `isNew`.
      const record = { ...base, ...sent, id: idNew(), accountId: account.id, computerName, isNew: false }
      return ownerOmit(store.insert('appRecord', record))
    }
    // A change from 1.2 to 1.3 sets the mark, and later calls with 1.3 keep it until GET clears
    // it.
    const isNew = known.isNew || (!!sent.version && sent.version !== known.version)
    const own = { id: known.id, accountId: account.id, computerName, isNew }
    return ownerOmit(store.change('appRecord', known, { ...sent, ...own }))
  }),
]
