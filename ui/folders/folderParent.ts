/** The folder that a chosen folder stands in, whichever separators its path has. */
export const folderParent = (path: string): string => path.replace(/[\\/][^\\/]*[\\/]?$/, '')
