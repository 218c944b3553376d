/** The outline of a picture that is written as rows of characters, in which "#" is a set pixel. */
export const pixelPath = (rows: readonly string[]): string =>
  rows
    .flatMap((row, y) => [...row.matchAll(/#+/g)].map((run) => `M${run.index} ${y}h${run[0].length}v1H${run.index}z`))
    .join('')
