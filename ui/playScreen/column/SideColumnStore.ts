import { create } from 'zustand'
import type { SideColumnId } from './sideColumns'

interface SideColumnState {
  /** The column that the player has chosen beside the running game: null for none, undefined until he chooses. */
  choice: SideColumnId | null | undefined
}

export const useSideColumnStore = create<SideColumnState>()(() => ({ choice: undefined }))

export const sideColumnChoose = (choice: SideColumnState['choice']): void => useSideColumnStore.setState({ choice })
