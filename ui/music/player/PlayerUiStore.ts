import { create } from 'zustand'

interface PlayerUiState {
  playlistTrackCount: number
  playerControlsIsVisible: boolean
}

/** What the title bar tells about the music player, which it stands outside of. */
export const usePlayerUiStore = create<PlayerUiState>()(() => ({
  playlistTrackCount: 0,
  playerControlsIsVisible: false,
}))

/** Sent to the window by the title bar's music button. */
export const PLAYER_TOGGLE_EVENT = 'vantor:titlebar-audio-toggle'
