import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { useGamePlay } from '../../state/play/GamePlayProvider'
import { PLAYER_TOGGLE_EVENT, usePlayerUiStore } from './PlayerUiStore'
import { type PlaylistPlayer, type PlaylistValue, playlistPlayerCreate } from './playlistPlayer'

const PlaylistContext = createContext<PlaylistPlayer | null>(null)

interface PlaylistProviderProps {
  autoShowPlayerControls?: boolean
  children: ReactNode
}

const uiStoreWrite = ({ playlist, playerControlsIsVisible }: PlaylistValue) =>
  usePlayerUiStore.setState({ playlistTrackCount: playlist.length, playerControlsIsVisible })

/**
 * The music player of all screens inside. It pauses for games only where it stands inside a `GamePlayProvider`. The TV
 * mode has a player of its own within that of the library.
 */
export function PlaylistProvider({ autoShowPlayerControls = true, children }: PlaylistProviderProps) {
  const [player] = useState(() => playlistPlayerCreate({ autoShowPlayerControls }))
  const playerAround = useContext(PlaylistContext)
  const { isGamePlaying } = useGamePlay()
  const isBigPicture = useBigPictureStore((state) => state.isActive)
  // In the TV mode no button reaches the library's player.
  const mustPause = isGamePlaying || (isBigPicture && !playerAround)
  useEffect(() => {
    if (mustPause) player.pause()
  }, [mustPause, player])

  useEffect(() => {
    const { store } = player
    const unsubscribe = store.subscribe((state, before) => {
      const { playlist, playerControlsIsVisible } = before
      if (state.playlist !== playlist || state.playerControlsIsVisible !== playerControlsIsVisible) uiStoreWrite(state)
    })
    const onToggle = () => store.getState().playerControlsToggle()
    window.addEventListener(PLAYER_TOGGLE_EVENT, onToggle)
    return () => {
      unsubscribe()
      window.removeEventListener(PLAYER_TOGGLE_EVENT, onToggle)
      if (playerAround) uiStoreWrite(playerAround.store.getState())
      else usePlayerUiStore.setState(usePlayerUiStore.getInitialState(), true)
      player.stop()
    }
  }, [player, playerAround])

  return <PlaylistContext value={player}>{children}</PlaylistContext>
}

const wholeValue = (value: PlaylistValue) => value

export function usePlaylist(): PlaylistValue
export function usePlaylist<Part>(select: (value: PlaylistValue) => Part): Part
/** The music player. Several times a second its position changes, so a screen selects only what it shows. */
export function usePlaylist(select: (value: PlaylistValue) => unknown = wholeValue) {
  const player = useContext(PlaylistContext)
  if (!player) throw new Error('usePlaylist must be used within a PlaylistProvider')
  return useStore(player.store, select)
}

const withoutPosition = ({ elapsedTime: _, ...controls }: PlaylistValue) => controls

/** All of the music player but its position. */
export const usePlaylistControls = () => usePlaylist(useShallow(withoutPosition))
