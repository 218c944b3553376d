/** Shows Windows paths with backslashes. Other paths stay as they are. */
export const pathShown = (path: string): string => (/^[a-z]:[\\/]/i.test(path) ? path.replaceAll('/', '\\') : path)
