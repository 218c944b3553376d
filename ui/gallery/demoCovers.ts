// Covers drawn here, so that the gallery needs no service.

const GROUNDS = ['#7c2d12', '#1e3a8a', '#14532d', '#581c87', '#134e4a', '#831843', '#713f12', '#1f2937']

/** A plain picture with a number, as wide and high as wanted. */
export function demoCover(number: number, width = 300, height = 420): string {
  const ground = GROUNDS[number % GROUNDS.length]
  const radius = (Math.min(width, height) * (2 + (number % 3))) / 10
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
<rect width="100%" height="100%" fill="${ground}"/><circle cx="50%" cy="42%" r="${radius}" fill="#fff" opacity="0.16"/>
<text x="50%" y="46%" fill="#fff" font-family="sans-serif" font-weight="700" font-size="${height / 6}" text-anchor="middle">${number}</text></svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}
