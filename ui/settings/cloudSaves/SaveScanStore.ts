import { create } from 'zustand'

type ScanAnswer = Awaited<ReturnType<typeof ipc.apiWorkers.userFileSavesScan>>

interface SaveScanState {
  isScanning: boolean
  scanNow(): Promise<ScanAnswer>
}

/** The search for saves goes on while the player is on other pages. */
export const useSaveScanStore = create<SaveScanState>()((set) => ({
  isScanning: false,
  scanNow: async () => {
    set({ isScanning: true })
    try {
      return await ipc.apiWorkers.userFileSavesScan()
    } finally {
      set({ isScanning: false })
    }
  },
}))
