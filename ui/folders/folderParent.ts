/** The parent folder of a path, whose separators may be "/" or "\". */
export const folderParent = (path: string): string => path.replace(/[\\/][^\\/]*[\\/]?$/, '')
