import type { ReactNode } from 'react'
import { StorageKey } from '../../../common/enumerations'
import { GamepadProvider, type SteamDeckSetupStorage } from '../../input/GamepadProvider'

const steamDeckSetupStorage: SteamDeckSetupStorage = {
  isCompleteGet: async () => Boolean(await ipc.apiLocalStorage.get(StorageKey.STEAM_DECK_CONTROLLER_SETUP)),
  completeSet: () => ipc.apiLocalStorage.set(StorageKey.STEAM_DECK_CONTROLLER_SETUP, true),
}

/** Gives the gamepad provider what the core knows of this computer, because `ui/input` has no access to the core. */
export function InputProvider({ children }: { children: ReactNode }) {
  return (
    <GamepadProvider
      platform={ipc.platform}
      isSteamDeck={ipc.isSteamDeckHardware || ipc.isLaunchedBySteam || ipc.isSteamGameMode}
      steamDeckSetupStorage={steamDeckSetupStorage}
    >
      {children}
    </GamepadProvider>
  )
}
