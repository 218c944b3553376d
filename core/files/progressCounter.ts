/**
 * Returns a function that takes the length of each finished part and calls `onPercent` when the whole percent changes.
 */
export function progressCounter(total: number, onPercent: (percent: number) => void): (length: number) => void {
  let done = 0
  let told: number | null = null
  return (length) => {
    done += length
    const percent = Math.round((100 * done) / total)
    if (!total || percent === told) return
    told = percent
    onPercent(percent)
  }
}
