/** Frames in a second of every challenge time. */
export const CHALLENGE_FPS = 60

/** A time as leaderboards show it: 12.35s, 1:05.50. */
export function challengeFramesLabel(frames: number | null | undefined): string {
  if (!frames) return '—'
  const minutes = Math.floor(frames / CHALLENGE_FPS / 60)
  const seconds = (frames / CHALLENGE_FPS - minutes * 60).toFixed(2)
  return minutes > 0 ? `${minutes}:${seconds.padStart(5, '0')}` : `${seconds}s`
}
