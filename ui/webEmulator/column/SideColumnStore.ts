import { create } from 'zustand'
import type { SideColumnId } from './sideColumns'

interface SideColumnState {
  /** What the player wants beside the running game: null for nothing, undefined until he chooses. */
  choice: SideColumnId | null | undefined
}

export const useSideColumnStore = create<SideColumnState>()(() => ({ choice: undefined }))

export const sideColumnChoose = (choice: SideColumnState['choice']): void => useSideColumnStore.setState({ choice })
