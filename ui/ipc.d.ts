import type { Ipc } from '../common/channel/Ipc'

// Published into the page by the core before any script runs.
declare global {
  const ipc: Ipc
  interface Window {
    ipc: Ipc
  }
}
