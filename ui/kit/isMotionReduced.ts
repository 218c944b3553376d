/** Whether the player has asked the system for reduced motion. */
export const isMotionReduced = (): boolean => window.matchMedia?.('(prefers-reduced-motion: reduce)').matches === true

/** For `scrollTo` and its like, which glide also where the player wants no motion. */
export const scrollBehaviorGet = (): ScrollBehavior => (isMotionReduced() ? 'instant' : 'smooth')
