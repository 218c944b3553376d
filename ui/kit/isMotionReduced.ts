/** The player has told the system that he wants no motion on the screen. */
export const isMotionReduced = (): boolean => window.matchMedia?.('(prefers-reduced-motion: reduce)').matches === true

/** For `scrollTo` and its like, which glide also where the player wants no motion. */
export const scrollBehaviorGet = (): ScrollBehavior => (isMotionReduced() ? 'instant' : 'smooth')
