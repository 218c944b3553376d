/** `#0d1117` as the protocol wants it. */
export function colourOf(text: string) {
  const number = Number.parseInt(text.slice(1), 16)
  return { r: number >> 16, g: (number >> 8) & 255, b: number & 255, a: 1 }
}
