type ChallengeSound = 'stage-start' | 'stage-success' | 'stage-fail' | 'stage-results' | 'gameover'

let playing: HTMLAudioElement | null = null

/** Plays a short sound. The one before it stops. */
export function challengeSoundPlay(sound: ChallengeSound) {
  challengeSoundStop()
  playing = new Audio(`/sounds/challenges/${sound}.mp3`)
  // Play goes on without its sounds, and a sound that the next one stops fails, too.
  playing.play().catch(() => undefined)
}

export function challengeSoundStop() {
  playing?.pause()
  playing = null
}
