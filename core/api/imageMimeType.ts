const TYPES: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  bmp: 'image/bmp',
  tif: 'image/tiff',
  tiff: 'image/tiff',
}

/** The content type of an uploaded picture. A hint that is an image type wins over the file's extension. */
export function imageMimeTypeGet(fileName: string, hint?: string): string {
  const trimmed = hint?.trim() ?? ''
  if (trimmed.toLowerCase().startsWith('image/')) return trimmed
  const extension = fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase()
  return Object.hasOwn(TYPES, extension) ? TYPES[extension] : 'application/octet-stream'
}
