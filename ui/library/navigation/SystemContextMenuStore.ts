import { create } from 'zustand'
import type { System } from '../../../common/records'

interface SystemContextMenuState {
  /** The system whose menu opens. */
  contextMenuSystem: System | null
  setContextMenuSystem(system: System): void
  clearContextMenuSystem(): void
}

/** An event on the window: the menu button of a system was pressed. `SystemContextMenu` listens for it. */
export const SYSTEM_CONTEXT_MENU_OPEN = 'systemContextMenuOpen'

export const useSystemContextMenuStore = create<SystemContextMenuState>()((set) => ({
  contextMenuSystem: null,
  setContextMenuSystem: (contextMenuSystem) => set({ contextMenuSystem }),
  clearContextMenuSystem: () => set({ contextMenuSystem: null }),
}))
