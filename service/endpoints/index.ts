import type { Endpoint } from '../http/endpoint'
import { appEndpoints } from './appEndpoints'
import { bannerEndpoints } from './bannerEndpoints'
import { cheatEndpoints } from './cheatEndpoints'
import { collectionEndpoints } from './collectionEndpoints'
import { emulatorEndpoints } from './emulatorEndpoints'
import { eventEndpoints } from './eventEndpoints'
import { fileDataEndpoints } from './fileDataEndpoints'
import { fileEndpoints } from './fileEndpoints'
import { folderEndpoints } from './folderEndpoints'
import { gameEndpoints } from './gameEndpoints'
import { saveEndpoints } from './saveEndpoints'
import { sessionEndpoints } from './session/sessionEndpoints'
import { statisticsEndpoints } from './statisticsEndpoints'
import { systemEndpoints } from './systemEndpoints'
import { userGameEndpoints } from './userGameEndpoints'

export const endpoints: readonly Endpoint[] = [
  ...sessionEndpoints,
  ...appEndpoints,
  ...bannerEndpoints,
  ...systemEndpoints,
  ...emulatorEndpoints,
  ...folderEndpoints,
  ...fileEndpoints,
  ...gameEndpoints,
  ...userGameEndpoints,
  ...collectionEndpoints,
  ...saveEndpoints,
  ...fileDataEndpoints,
  ...cheatEndpoints,
  ...eventEndpoints,
  ...statisticsEndpoints,
]
