import type { ReactNode } from 'react'

/** One choice of a select or filter. */
export interface SelectOption {
  /** Null stands for a choice such as "Automatic". */
  value: string | number | null
  /** Searched in, and shown unless there is a node. */
  label: string
  labelNode?: ReactNode
}
