import { create } from 'zustand'

interface PlayerUiState {
  playlistTrackCount: number
  playerControlsIsVisible: boolean
}

/** State of the music player for the title bar, which stands outside of `PlaylistProvider`. */
export const usePlayerUiStore = create<PlayerUiState>()(() => ({
  playlistTrackCount: 0,
  playerControlsIsVisible: false,
}))

/** Sent to the window by the title bar's music button. */
export const PLAYER_TOGGLE_EVENT = 'vantor:titlebar-audio-toggle'
