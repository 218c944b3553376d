import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { UserFileDataCalls } from '../../common/channel/saves'
import type { Id, UserFileData } from '../../common/records'
import { loggerGet } from '../system/LoggerApi'
import { serviceClientOf, servicePath } from './table/ServiceClient'
import { fileDataTable } from './table/savesTable'

const LOGGED_ANSWER_LENGTH = 300

/** One JSON record for each game file, in which the trackers keep their map data. */
export class UserFileDataApi extends serviceClientOf(fileDataTable) implements ServiceOf<UserFileDataCalls> {
  async userFileDataGet(userFileId: Id): Promise<UserFileData> {
    const answer = await this.apiBase._apiGet(servicePath`/account/file-data/${userFileId}`)
    const record = answer as Partial<UserFileData & { statusCode: number; message: string }> | null
    const place = 'ApiUserFileData.userFileDataGet:'
    if (typeof record?.statusCode === 'number') {
      const { statusCode, message } = record
      loggerGet().warn(
        `${place} API ${statusCode} for fileId=${userFileId} — ${message ?? ''} (404 "User file not found" means this ` +
          'userFileId is not owned by the current account; empty automap row is 200 with data: {})',
      )
      throw new Error(message || `userFileDataGet failed (${statusCode})`)
    }
    if (typeof record?.userFileId !== 'string' || typeof record.data !== 'object' || !record.data) {
      const shown = JSON.stringify(answer).slice(0, LOGGED_ANSWER_LENGTH)
      loggerGet().warn(`${place} unexpected response shape for fileId=${userFileId}: ${shown}`)
      throw new Error('userFileDataGet: unexpected response shape')
    }
    const { id = null, data, createdAt = null, updatedAt = null } = record
    return { id, userFileId: record.userFileId, data, createdAt, updatedAt }
  }
}
