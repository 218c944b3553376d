/**
 * Resolves without a value once `ms` milliseconds have passed; it cannot be cancelled.
 */
export const delay = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
