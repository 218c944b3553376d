import { create } from 'zustand'
import type { System } from '../../../common/records'

interface SystemContextMenuState {
  /** The system whose menu opens. */
  contextMenuSystem: System | null
  setContextMenuSystem(system: System): void
  clearContextMenuSystem(): void
}

/** Raised on the window by the button of a system; the one menu of the sidebar answers it. */
export const SYSTEM_CONTEXT_MENU_OPEN = 'systemContextMenuOpen'

export const useSystemContextMenuStore = create<SystemContextMenuState>()((set) => ({
  contextMenuSystem: null,
  setContextMenuSystem: (contextMenuSystem) => set({ contextMenuSystem }),
  clearContextMenuSystem: () => set({ contextMenuSystem: null }),
}))
