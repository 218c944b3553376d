/*
 * Holds the state of a folder browser and its drive list, both read over IPC. Opening a drive, a
 * subfolder, the parent or the initial path goes through one loader, which changes location and
 * folders together once the listing has arrived. Until then, and after a failure, the folder shown
 * before stays in place.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import type { DirectoryEntry } from '../../../common/channel/fileSystem'
import { driveRoot, type FolderLocation, folderLocationGet, parentLocationGet } from './folderPaths'

interface FolderBrowserState {
  /** The root folder of the chosen drive. */
  driveChosen: string | null
  /**
   * Null until a first listing succeeds, so a drive can be chosen while this is still null.
   */
  location: FolderLocation | null
  folders: DirectoryEntry[]
  isLoading: boolean
  error: string | null
}

const NOTHING_CHOSEN: FolderBrowserState = {
  driveChosen: null,
  location: null,
  folders: [],
  isLoading: false,
  error: null,
}

/** The folder that the folder browser shows, and its subfolders. */
export function useFolderBrowser(initialPath: string | undefined) {
  const [state, setState] = useState(NOTHING_CHOSEN)
  // Raised at each opening. A listing may change the state only while its own number is still the
  // latest.
  const listingNumber = useRef(0)

  // Failures end up in the state, so the promise does not reject. The empty dependency list keeps
  // the function the same between renders, so the effect below runs again only for a new initial
  // path.
  const locationOpen = useCallback(async (location: FolderLocation) => {
    const number = ++listingNumber.current
    setState((current) => ({ ...current, isLoading: true, error: null }))
    let changes: Partial<FolderBrowserState>
    try {
      changes = { folders: await ipc.apiFileSystem.directoryFoldersGet(location.path), location }
    } catch {
      changes = { error: `Access denied for path: ${location.path}` }
    }
    // A late listing of a folder that the player has left already is dropped.
    if (number === listingNumber.current) setState((current) => ({ ...current, ...changes, isLoading: false }))
  }, [])

  const driveOpen = useCallback(
    (root: string) => {
      setState((current) => ({ ...current, driveChosen: root }))
      return locationOpen({ path: root, root })
    },
    [locationOpen],
  )

  // Keeps the root and replaces the path, so that going back still stops at the same drive.
  const folderOpen = (folder: DirectoryEntry) =>
    state.location && locationOpen({ ...state.location, path: folder.path })

  const back = () => {
    const above = state.location && parentLocationGet(state.location)
    if (above) return locationOpen(above)
    // Reached at a drive's root or before any folder has loaded. Without the new number, a listing
    // still under way would bring its folder back after the reset.
    listingNumber.current++
    setState(NOTHING_CHOSEN)
  }

  useEffect(() => {
    if (!initialPath) return
    const location = folderLocationGet(initialPath, ipc.platform)
    setState((current) => ({ ...current, driveChosen: location.root }))
    void locationOpen(location)
  }, [initialPath, locationOpen])

  return {
    ...state,
    isAtDrive: state.location !== null && parentLocationGet(state.location) === null,
    driveOpen,
    folderOpen,
    back,
  }
}

export interface Drive {
  letter: string
  label?: string
  root: string
}

/**
 * The computer's drives, listed anew at each opening of the dialog. The old list shows until the new one has loaded.
 */
export function useDrives(isOpen: boolean) {
  const [drives, setDrives] = useState<Drive[]>([])
  const [isLoading, setIsLoading] = useState(false)
  useEffect(() => {
    if (!isOpen) return
    setIsLoading(true)
    // If this fails, the drives found earlier stay in the list.
    ipc.apiFileSystem
      .diskDrivesGet()
      .then((found) => setDrives(found.map((drive) => ({ ...drive, root: driveRoot(drive.letter, ipc.platform) }))))
      .catch((error) => console.error('[FolderBrowser] The drives could not be read:', error))
      .finally(() => setIsLoading(false))
  }, [isOpen])
  return { drives, isLoading }
}
