/** For measuring how long steps take. */
export const quizNowMs = (): number => performance.now()

/** For the developer console only. */
export const quizLog = (event: string, data: Record<string, unknown>): void =>
  console.log(`[music-quiz] ${event}`, { wallTime: new Date().toISOString(), ...data })
