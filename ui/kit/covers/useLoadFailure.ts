import { useContext, useState } from 'react'
import { PictureLoadContext } from './PictureLoadContext'

/** Whether the picture or film could not be loaded, and the handler of its error. Once the service is back, it may load. */
export function useLoadFailure(url: string | null | undefined): [isFailed: boolean, onError: () => void] {
  const { attempt, onFail } = useContext(PictureLoadContext)
  const [failed, setFailed] = useState<{ url: typeof url; attempt: number }>()
  const onError = () => {
    setFailed({ url, attempt })
    onFail()
  }
  return [Boolean(url) && url === failed?.url && attempt === failed?.attempt, onError]
}
