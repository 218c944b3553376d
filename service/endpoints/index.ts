import type { Endpoint } from '../http/endpoint'
import { appEndpoints } from './appEndpoints'
import { emulatorEndpoints } from './emulatorEndpoints'
import { sessionEndpoints } from './session/sessionEndpoints'
import { systemEndpoints } from './systemEndpoints'

export const endpoints: readonly Endpoint[] = [
  ...sessionEndpoints,
  ...appEndpoints,
  ...systemEndpoints,
  ...emulatorEndpoints,
]
