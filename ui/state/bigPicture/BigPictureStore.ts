import { create } from 'zustand'

interface BigPictureState {
  /** The program is shown for a television, driven from the sofa. */
  isActive: boolean
}

/** Nothing turns it on until the television's screens exist; title bar, dialogs and zoom are ready for them. */
export const useBigPictureStore = create<BigPictureState>()(() => ({ isActive: false }))
