import { useEffect, useState } from 'react'

const SHOWN_MS = 5000

/** True for a few seconds after the game starts, and again after each mouse movement. */
export function useHintsShown(isWanted: boolean): boolean {
  const [isShown, setIsShown] = useState(false)
  useEffect(() => {
    if (!isWanted) return
    let timer: ReturnType<typeof setTimeout>
    const show = () => {
      setIsShown(true)
      clearTimeout(timer)
      timer = setTimeout(() => setIsShown(false), SHOWN_MS)
    }
    show()
    window.addEventListener('mousemove', show)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('mousemove', show)
    }
  }, [isWanted])
  return isWanted && isShown
}
