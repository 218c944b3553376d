import { createContext, useContext } from 'react'

/** Whether the running game earns achievements in hardcore mode, where nothing may be written into its memory. */
export const TrackerReadOnlyContext = createContext(false)

const READ_ONLY_TEXT = 'In hardcore mode nothing but the game itself changes the game.'

/** Why trackers only read; null when they may write. */
export const useTrackerReadOnly = (): string | null => (useContext(TrackerReadOnlyContext) ? READ_ONLY_TEXT : null)
