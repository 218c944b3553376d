// In this order. Blanks frame some of them, so they go last.
const DROPPED = [
  /\(.*\)/g,
  /\[.*\]/g,
  /\bthe\b/g,
  /-the-/g,
  / volume /g,
  /\svol\.\s/g,
  / episode /g,
  /\s/g,
  /[^a-z0-9]/g,
]

/** A title in the form in which the catalogue's search keys are written: "The Legend (USA)" is "legend". */
export function titleAdjust(title: string): string {
  return DROPPED.reduce((text, pattern) => text.replace(pattern, ''), title.toLowerCase())
}
