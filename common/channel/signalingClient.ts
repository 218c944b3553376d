/*
 * Types the page's control over the signaling client. Starting, stopping and restarting resolve
 * without a value, so the connection's state has to be read through `statusGet`.
 */
import type { Time } from '../records'

export interface SignalingClientCalls {
  statusGet(): Promise<SignalingStatus>
  start(): Promise<void>
  stop(): Promise<void>
  restart(): Promise<void>
  turnCredentialsCheck(): Promise<{ ok: boolean; message: string }>
}

export interface SignalingStatus {
  running: boolean
  connected: boolean
  lastError: string | null
  reconnectAttempt: number
  apiBaseUrl: string
  lastConnectedAt: Time | null
  lastDisconnectedAt: Time | null
  lastHeartbeatAt: Time | null
  nextReconnectAt: Time | null
  lastStatusCode: number | null
  lastStatusText: string | null
}
