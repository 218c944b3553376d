import { createContext, useContext } from 'react'

/** True for a part of the screen whose input handlers are to let every action pass, as a paused game's are. */
export const InputSuppressionContext = createContext(false)

export const useInputSuppressed = (): boolean => useContext(InputSuppressionContext)
