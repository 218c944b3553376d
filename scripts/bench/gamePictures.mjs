// The pictures of a game in the window.

/** A picture that comes later than this after the one before is seen as a jerk. */
export const LATE_MS = 25

/** In the page: notes when each picture of the game is drawn, and whether it differs from the one before. */
export function picturesWatch() {
  const { prototype } = CanvasRenderingContext2D
  const put = prototype.putImageData
  const watch = { times: [], changedAt: 0, before: null }
  globalThis.watch = watch
  prototype.putImageData = function (image, ...place) {
    put.call(this, image, ...place)
    const now = performance.now()
    const pixels = new Uint32Array(image.data.buffer)
    if (watch.before?.length !== pixels.length || pixels.some((pixel, at) => pixel !== watch.before[at])) {
      watch.changedAt = now
      watch.before = pixels.slice()
    }
    watch.times.push(now)
  }
}

/** Opens the game's page and presses PLAY. Returns the time from there to the first picture. */
export async function gamePlay(page, { gameId }) {
  await page.goto(`https://vantor.localhost/library/games/game?id=${gameId}&code=NES`)
  const play = page.getByRole('button', { name: 'PLAY', exact: true })
  await play.waitFor()
  await page.evaluate(picturesWatch)
  const pressedAt = await play.evaluate(press)
  await page.waitForFunction(() => globalThis.watch.times.length)
  return (await page.evaluate(() => globalThis.watch.times[0])) - pressedAt
}

/** In the page. */
export function press(button) {
  button.click()
  return performance.now()
}
