/** Takes the length of each piece that is done, and tells every whole percent of the total once. */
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
