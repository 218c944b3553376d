/*
 * Gives components a session that is never null, and throws where there is none.
 */
import { useWebEmulator, type WebEmulatorSession } from '../session/WebEmulatorSession'

export function usePlayerSession(): WebEmulatorSession {
  const session = useWebEmulator()
  if (!session) throw new Error('A game can only be shown within a WebEmulatorProvider')
  return session
}
