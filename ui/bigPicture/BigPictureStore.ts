import { create } from 'zustand'

interface BigPictureState {
  /** The program is shown for a television, driven from the sofa. */
  isActive: boolean
}

export const useBigPictureStore = create<BigPictureState>()(() => ({ isActive: false }))
