// What the small games of the demo library show, whatever console they are for: their title in letters of 8 × 8 pixels,
// a figure of 16 × 16, and the points.

/** Seven rows of five pixels for each sign, a row in one digit to the base of 32. */
const SIGNS: Record<string, string> = {
  A: 'ehhvhhh',
  B: 'uhhuhhu',
  C: 'ehggghe',
  D: 'uhhhhhu',
  E: 'vgguggv',
  F: 'vgguggg',
  G: 'ehgnhhe',
  H: 'hhhvhhh',
  I: 'e44444e',
  J: '72222ic',
  K: 'hikokih',
  L: 'ggggggv',
  M: 'hrllhhh',
  N: 'hhpljhh',
  O: 'ehhhhhe',
  P: 'uhhuggg',
  Q: 'ehhhlid',
  R: 'uhhukih',
  S: 'fgge11u',
  T: 'v444444',
  U: 'hhhhhhe',
  V: 'hhhhha4',
  W: 'hhhllla',
  X: 'hha4ahh',
  Y: 'hha4444',
  Z: 'v1248gv',
  0: 'ehjlphe',
  1: '4c4444e',
  2: 'eh1248v',
  3: 'v2421he',
  4: '26aiv22',
  5: 'vgu11he',
  6: '68guhhe',
  7: 'v124888',
  8: 'ehhehhe',
  9: 'ehhf12c',
  ':': '0cc0cc0',
  '-': '000v000',
  '!': '4444404',
  "'": '4480000',
  '.': '00000cc',
  ',': '0000c48',
  '&': 'cik8lid',
  '?': 'eh12404',
  '/': '01248g0',
  '+': '044v440',
}

/** Two bits a pixel: 0 is clear, 1 the outline, 2 the coat, 3 the face. */
const FIGURE = [
  '.....111111.....',
  '....12222221....',
  '...1222222221...',
  '...1111111111...',
  '...1333333331...',
  '...1331331331...',
  '...1333333331...',
  '....13333331....',
  '...1122222211...',
  '..122222222221..',
  '..132222222231..',
  '..131222222131..',
  '...1.122221.1...',
  '....12211221....',
  '....1221.1221...',
  '....1111.1111...',
]

const FIRST_SIGN = 32
/** Tiles 0 to 63 are the signs from blank to underscore, the four of the figure follow. */
export const tileOf = (sign: string) => sign.charCodeAt(0) - FIRST_SIGN
export const FIGURE_TILE = 64

/** Every tile as 64 pixels of two bits. */
export function tilesDraw(): number[][] {
  const signs = Array.from({ length: FIGURE_TILE }, (_, at) => {
    const rows = SIGNS[String.fromCharCode(FIRST_SIGN + at)] ?? '0000000'
    return [...rows, '0'].flatMap((digit) => {
      const row = Number.parseInt(digit, 32) << 2
      return Array.from({ length: 8 }, (_, x) => (row >> (7 - x)) & 1)
    })
  })
  const figure = [0, 1, 2, 3].map((quarter) => {
    const [left, top] = [(quarter % 2) * 8, Math.floor(quarter / 2) * 8]
    return FIGURE.slice(top, top + 8).flatMap((row) => [...row.slice(left, left + 8)].map((sign) => Number(sign) || 0))
  })
  return [...signs, ...figure]
}

interface ScreenSize {
  /** In tiles. */
  columns: number
  rows: number
  /** Of the map in the console's memory. */
  mapColumns: number
  /** Says what START does, and what stands beside the second number. */
  hasScenes?: boolean
}

const POINTS_ROW = 2
const POINTS_COLUMN = 2
/** Where the two digits stand, in pixels. */
export const POINTS_LEFT = (POINTS_COLUMN + 'POINTS '.length) * 8
export const POINTS_TOP = POINTS_ROW * 8

/** The map of tiles: the points above, the title in the middle, what to do below. */
export function screenDraw(title: string, { columns, rows, mapColumns, hasScenes }: ScreenSize): Buffer {
  const map = Buffer.alloc(mapColumns * rows)
  const write = (text: string, row: number, column = Math.floor((columns - text.length) / 2)) => {
    for (const [at, sign] of [...text].entries()) map[row * mapColumns + column + at] = tileOf(sign)
  }
  write('POINTS', POINTS_ROW, POINTS_COLUMN)
  const lines = linesOf(title, columns - 4).slice(0, 4)
  for (const [at, line] of lines.entries()) write(line, Math.floor(rows / 2) - lines.length + 2 * at)
  write('A: ONE POINT', rows - 3)
  if (hasScenes) {
    write('ITEM', POINTS_ROW + 2, POINTS_COLUMN)
    write('START: NEXT SCENE', rows - 5)
  }
  return map
}

function linesOf(title: string, length: number): string[] {
  const plain = title
    .normalize('NFD')
    .toUpperCase()
    .replace(/[\u0300-\u036f]/g, '')
  const lines = ['']
  for (const text of plain
    .replace(/[^A-Z0-9:\-!'.,&?/+]+/g, ' ')
    .trim()
    .split(' ')) {
    const name = text.slice(0, length)
    if (`${lines.at(-1)} ${name}`.trim().length > length) lines.push(name)
    else lines.push(`${lines.pop()} ${name}`.trim())
  }
  return lines
}
