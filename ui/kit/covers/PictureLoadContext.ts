import { createContext } from 'react'

interface PictureLoad {
  /** Rises when the service is back. Pictures that could not be loaded are then tried once more. */
  attempt: number
  /** Told of each picture that could not be loaded: the service may be out of reach. */
  onFail(): void
}

export const PictureLoadContext = createContext<PictureLoad>({ attempt: 0, onFail: () => undefined })
