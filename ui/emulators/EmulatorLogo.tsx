/*
 * Picks between an emulator's own logo and the shared joystick, which is handed to
 * `FallbackPicture` as its children.
 */
import type { Emulator } from '../../common/records'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { PixelPicture } from '../kit/PixelPicture'
import { isCoreFrontend, isWebEmulator } from './emulatorKinds'

interface EmulatorLogoProps {
  emulator: Partial<Pick<Emulator, 'logo' | 'title' | 'os'>> & { kind?: Emulator['kind'] | null }
  pixelSize?: number
}

/** The emulator's logo. Core front-ends such as RetroArch share one mark. */
export function EmulatorLogo({ emulator, pixelSize = 3 }: EmulatorLogoProps) {
  // A web emulator keeps its logo even when it counts as a core front-end. Any other front-end
  // passes null as the address, whatever logo its record has.
  const hasOwnLogo = !isCoreFrontend(emulator) || isWebEmulator(emulator)
  return (
    <span className="emulator-logo">
      <FallbackPicture url={hasOwnLogo ? emulator.logo : null} alt={emulator.title || 'Emulator'}>
        <PixelPicture name="joystick" pixelSize={pixelSize} />
      </FallbackPicture>
    </span>
  )
}
