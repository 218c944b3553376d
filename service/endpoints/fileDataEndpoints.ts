import type { UserFileData } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { Refusal } from '../http/Refusal'
import { idNew } from '../store/ids'
import { ownerOmit } from '../store/ownerOmit'
import { sameGameFileIds } from './saveEndpoints'
import { ownFile } from './userFiles'

/** What the trackers have noted of a game belongs to its progress, and is shared by the same files. */
function dataOf(call: ServiceCall<'userFileId'>) {
  const { id } = ownFile(call, call.params.userFileId)
  const found = call.store.find('userFileData', { userFileId: sameGameFileIds(call, id) })
  return found.sort((one, other) => String(other.updatedAt).localeCompare(String(one.updatedAt)))[0]
}

export const fileDataEndpoints = [
  endpoint('GET /account/file-data/{userFileId}', (call): UserFileData => {
    const known = dataOf(call)
    if (known) return { ...ownerOmit(known), userFileId: call.params.userFileId }
    return { id: null, userFileId: call.params.userFileId, data: {}, createdAt: null, updatedAt: null }
  }),

  // The whole document is replaced, with everything in it that this service does not know.
  endpoint('PUT /account/file-data/{userFileId}', (call) => {
    const known = dataOf(call)
    const data = call.body.record('data')
    if (!data) throw new Refusal(400, 'data must be a record')
    const updatedAt = call.now.toISOString()
    return ownerOmit(
      call.store.put('userFileData', {
        id: known?.id ?? idNew(),
        accountId: call.account.id,
        userFileId: call.params.userFileId,
        data,
        createdAt: known?.createdAt ?? updatedAt,
        updatedAt,
      }),
    )
  }),

  endpoint('DELETE /account/file-data/{userFileId}', (call) => {
    const known = dataOf(call)
    if (known) call.store.remove('userFileData', known.id)
    return {}
  }),
]
