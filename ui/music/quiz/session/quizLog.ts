/** Milliseconds of a clock that is never set back. */
export const quizNowMs = (): number => performance.now()

/** For the developer console only. */
export const quizLog = (event: string, data: Record<string, unknown>): void =>
  console.log(`[music-quiz] ${event}`, { wallTime: new Date().toISOString(), ...data })
