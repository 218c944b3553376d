// Many bytes travel between the page and the core as files. As text through the channel, 64 MB would hold up every other
// call for seconds.

/** Returns the path of a file that a call such as `userFileStateCreate` or `autoSaveToDisk` then names. */
export async function coreFileWrite(content: Blob): Promise<string> {
  const response = await fetch(await ipc.apiExpressServer.filesAddressGet(), { method: 'PUT', body: content })
  if (!response.ok) throw new Error(`This computer could not store it. ${await response.text()}`)
  return response.text()
}

/** Reads a file whose path the core has told, such as a state of `autoSavesListFromDisk`. */
export async function coreFileRead(path: string): Promise<Blob> {
  const address = await ipc.apiExpressServer.filesAddressGet()
  const response = await fetch(`${address}/${encodeURIComponent(path)}`)
  if (!response.ok) throw new Error(`The file could not be read: ${await response.text()}`)
  return response.blob()
}
