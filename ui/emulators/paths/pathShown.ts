/** A Windows path as Windows writes it; any other stays as it is. */
export const pathShown = (path: string): string => (/^[a-z]:[\\/]/i.test(path) ? path.replaceAll('/', '\\') : path)
