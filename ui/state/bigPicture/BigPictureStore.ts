import { create } from 'zustand'
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import { usageEventRecord } from '../achievements/usageEvents'

interface BigPictureState {
  /** The program is shown for a television, driven from the sofa. */
  isActive: boolean
  isMenuOpen: boolean
  /** Where "back" leads from a page that the menu opens. Null for the address of the screen below it. */
  menuReturnHref: string | null
  /** The splash is on the screen. */
  showTransition: boolean
  /** The TV mode comes back from a game: no splash the next time its frame is drawn. */
  skipNextTransition: boolean
  openBigPictureMenu(returnHref?: string): void
  closeBigPictureMenu(): void
  startBigPictureTransition(): void
  activateBigPicture(): void
  skipNextBigPictureTransition(): void
  resetBigPicture(): void
}

export const BIG_PICTURE_TRANSITION_MS = 3000

const inactive = {
  isActive: false,
  isMenuOpen: false,
  menuReturnHref: null,
  showTransition: false,
  skipNextTransition: false,
}

export const useBigPictureStore = create<BigPictureState>()((set) => {
  let transitionTimer: ReturnType<typeof setTimeout> | undefined
  return {
    ...inactive,
    openBigPictureMenu: (returnHref) => set({ isMenuOpen: true, menuReturnHref: returnHref ?? null }),
    closeBigPictureMenu: () => set({ isMenuOpen: false }),
    startBigPictureTransition: () => {
      clearTimeout(transitionTimer)
      set({ showTransition: true })
      transitionTimer = setTimeout(() => set({ showTransition: false }), BIG_PICTURE_TRANSITION_MS)
    },
    activateBigPicture: () => {
      set({ isActive: true })
      usageEventRecord({
        uid: 'big-picture',
        source: UsageEventSource.APP,
        event: UsageEventType.BIG_PICTURE,
      }).catch((error) => console.error('[BigPicture] The use of the TV mode could not be recorded:', error))
    },
    skipNextBigPictureTransition: () => set({ skipNextTransition: true }),
    resetBigPicture: () => {
      clearTimeout(transitionTimer)
      set(inactive)
    },
  }
})
