import { createContext, useContext } from 'react'

export const DialogTitleContext = createContext<string | undefined>(undefined)

/** The `id` for the title inside a dialog, by which screen readers name the dialog. */
export const useDialogTitleId = (): string | undefined => useContext(DialogTitleContext)
