// Ports that browsers refuse to open, because other services are known to listen there. No game would load from them.
const BLOCKED = new Set([
  ...[1, 7, 9, 11, 13, 15, 17, 19, 20, 21, 22, 23, 25, 37, 42, 43, 53, 69, 77, 79, 87, 95, 101, 102, 103, 104, 109],
  ...[110, 111, 113, 115, 117, 119, 123, 135, 137, 139, 143, 161, 179, 389, 427, 465, 512, 513, 514, 515, 526, 530],
  ...[531, 532, 540, 548, 554, 556, 563, 587, 601, 636, 989, 990, 993, 995, 1719, 1720, 1723, 2049, 3659, 4045, 4190],
  ...[5060, 5061, 6000, 6566, 6665, 6666, 6667, 6668, 6669, 6679, 6697, 10080],
])
const PORT_MAX = 65_535

/** Whether the program's local server can use this port. Digits in a text count, too. */
export function isServerPort(value: unknown): boolean {
  if (!/^\d+$/.test(String(value))) return false
  const port = Number(value)
  return port >= 1 && port <= PORT_MAX && !BLOCKED.has(port)
}
