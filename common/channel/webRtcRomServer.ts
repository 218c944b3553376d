/**
 * Reports the active session and the last error, each null when there is none.
 */
export interface WebRtcRomServerCalls {
  statusGet(): Promise<{ activeSessionId: string | null; lastError: string | null }>
}
