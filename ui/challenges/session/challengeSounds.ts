type ChallengeSound = 'stage-start' | 'stage-success' | 'stage-fail' | 'stage-results' | 'gameover'

let playing: HTMLAudioElement | null = null

/** Plays a short sound. The one before it stops. */
export function challengeSoundPlay(sound: ChallengeSound) {
  challengeSoundStop()
  playing = new Audio(`/sounds/challenges/${sound}.mp3`)
  // A challenge does not need its sounds, and `play` also fails when the next sound stops this one.
  playing.play().catch(() => undefined)
}

export function challengeSoundStop() {
  playing?.pause()
  playing = null
}
