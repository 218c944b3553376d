import { useCallback, useEffect, useRef, useState } from 'react'
import type { DirectoryEntry } from '../../../common/channel/fileSystem'
import { driveRoot, type FolderPlace, placeAbove, placeOfPath } from './folderPaths'

interface FolderBrowserState {
  /** The chosen drive's own folder. */
  driveChosen: string | null
  place: FolderPlace | null
  folders: DirectoryEntry[]
  isLoading: boolean
  error: string | null
}

const NOTHING_CHOSEN: FolderBrowserState = {
  driveChosen: null,
  place: null,
  folders: [],
  isLoading: false,
  error: null,
}

/** Where the player is among the computer's folders. */
export function useFolderBrowser(initialPath: string | undefined) {
  const [state, setState] = useState(NOTHING_CHOSEN)
  const listingNumber = useRef(0)

  const placeOpen = useCallback(async (place: FolderPlace) => {
    const number = ++listingNumber.current
    setState((current) => ({ ...current, isLoading: true, error: null }))
    let changes: Partial<FolderBrowserState>
    try {
      changes = { folders: await ipc.apiFileSystem.directoryFoldersGet(place.path), place }
    } catch {
      changes = { error: `Access denied for path: ${place.path}` }
    }
    // The player may have gone elsewhere meanwhile.
    if (number === listingNumber.current) setState((current) => ({ ...current, ...changes, isLoading: false }))
  }, [])

  const driveOpen = useCallback(
    (root: string) => {
      setState((current) => ({ ...current, driveChosen: root }))
      return placeOpen({ path: root, root })
    },
    [placeOpen],
  )

  const folderOpen = (folder: DirectoryEntry) => state.place && placeOpen({ ...state.place, path: folder.path })

  const back = () => {
    const above = state.place && placeAbove(state.place)
    if (above) return placeOpen(above)
    listingNumber.current++
    setState(NOTHING_CHOSEN)
  }

  useEffect(() => {
    if (!initialPath) return
    const place = placeOfPath(initialPath, ipc.platform)
    setState((current) => ({ ...current, driveChosen: place.root }))
    void placeOpen(place)
  }, [initialPath, placeOpen])

  return { ...state, isAtDrive: state.place !== null && placeAbove(state.place) === null, driveOpen, folderOpen, back }
}

export interface Drive {
  letter: string
  label?: string
  root: string
}

/** The computer's drives, read anew at each opening. The old list shows until the new one is there. */
export function useDrives(isOpen: boolean) {
  const [drives, setDrives] = useState<Drive[]>([])
  const [isLoading, setIsLoading] = useState(false)
  useEffect(() => {
    if (!isOpen) return
    setIsLoading(true)
    ipc.apiFileSystem
      .diskDrivesGet()
      .then((found) => setDrives(found.map((drive) => ({ ...drive, root: driveRoot(drive.letter, ipc.platform) }))))
      .catch((error) => console.error('[FolderBrowser] The drives could not be read:', error))
      .finally(() => setIsLoading(false))
  }, [isOpen])
  return { drives, isLoading }
}
