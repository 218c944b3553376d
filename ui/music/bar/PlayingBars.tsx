/** Three small bars that move while music plays. */
export const PlayingBars = () => (
  <span className="music-playing" aria-hidden>
    <i />
    <i />
    <i />
  </span>
)
