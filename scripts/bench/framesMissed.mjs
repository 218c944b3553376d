/** In the page: how long a frame lasts while nothing happens. */
async function frameTimeMeasure() {
  const frame = () => new Promise(requestAnimationFrame)
  const idle = []
  for (let count = 0, last = await frame(); count < 60; count++) {
    const now = await frame()
    idle.push(now - last)
    last = now
  }
  return idle.sort((a, b) => a - b)[30]
}

async function framesMissedMeasure({ frameMs, milliseconds }) {
  const frame = () => new Promise(requestAnimationFrame)
  const startedAt = await frame()
  let last = startedAt
  let count = 0
  while (last - startedAt < milliseconds) {
    last = await frame()
    count++
  }
  return Math.max(0, 1 - (count * frameMs) / (last - startedAt))
}

/** The share of frames that come too late while `move` runs in the page with `value`, and what `move` answers. */
export async function framesMissed({ page, milliseconds, move, value }) {
  const frameMs = await page.evaluate(frameTimeMeasure)
  const [missed, result] = await Promise.all([
    page.evaluate(framesMissedMeasure, { frameMs, milliseconds }),
    page.evaluate(move, { ...value, milliseconds }),
  ])
  return { missed, result }
}

/** What a bench says about them. */
export function missedCompare({ program, bare }) {
  const percent = (share) => (share * 100).toFixed(1)
  return `${percent(program)} %, ${percent(program - bare)} points more than a bare page (${percent(bare)} %)`
}
