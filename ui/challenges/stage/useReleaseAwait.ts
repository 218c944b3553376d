import { useEffect, useEffectEvent, useState } from 'react'
import { useGamepad } from '../../input/GamepadProvider'
import type { InputDevice } from '../../input/InputBus'
import { GamepadButton } from '../../input/inputConfig'

const { A, B, SELECT } = GamepadButton

/**
 * Calls `onRelease` when the player has let go of the button or key that he has just pressed. A game that resumes earlier
 * takes that press for its own.
 */
export function useReleaseAwait(onRelease: () => void) {
  const { getGamepadState } = useGamepad()
  const [device, setDevice] = useState<InputDevice | null>(null)
  const end = useEffectEvent(() => {
    setDevice(null)
    onRelease()
  })
  useEffect(() => {
    if (device === null) return
    if (device === 'gamepad') {
      const isHeld = () => getGamepadState().some(({ buttons }) => buttons[A] || buttons[B] || buttons[SELECT])
      let frameId = requestAnimationFrame(function onFrame() {
        if (isHeld()) frameId = requestAnimationFrame(onFrame)
        else end()
      })
      return () => cancelAnimationFrame(frameId)
    }
    const onEnd = () => end()
    // A window without the focus is not told of the release.
    for (const event of ['keyup', 'blur']) window.addEventListener(event, onEnd, { capture: true })
    return () => {
      for (const event of ['keyup', 'blur']) window.removeEventListener(event, onEnd, { capture: true })
    }
  }, [device, getGamepadState])
  return { isReleaseAwaited: device !== null, releaseAwait: setDevice }
}
