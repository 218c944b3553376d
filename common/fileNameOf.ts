/** The last part of a path, written with either slash; empty for a path that ends with one. */
export const fileNameOf = (path: string): string => path.split(/[\\/]/).at(-1) ?? ''
