import { useState } from 'react'
import type { Emulator } from '../../common/records'
import { PixelPicture } from '../kit/PixelPicture'
import { isCoreFrontend, isWebEmulator } from './emulatorKinds'

interface EmulatorLogoProps {
  emulator: Partial<Pick<Emulator, 'logo' | 'title' | 'os'>> & { kind?: Emulator['kind'] | null }
  pixelSize?: number
}

/** The emulator's logo. Core front-ends such as RetroArch share one mark. */
export function EmulatorLogo({ emulator, pixelSize = 3 }: EmulatorLogoProps) {
  const [hasFailed, setHasFailed] = useState(false)
  const hasMark = hasFailed || !emulator.logo || (isCoreFrontend(emulator) && !isWebEmulator(emulator))
  return (
    <span className="emulator-logo">
      {hasMark ? (
        <PixelPicture name="joystick" pixelSize={pixelSize} />
      ) : (
        <img
          src={emulator.logo!}
          alt={emulator.title || 'Emulator'}
          draggable={false}
          onError={() => setHasFailed(true)}
        />
      )}
    </span>
  )
}
