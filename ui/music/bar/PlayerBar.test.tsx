import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router'
import { expect, test } from 'vitest'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { PlaylistProvider, usePlaylist } from '../player/PlaylistProvider'
import { PlayerBar } from './PlayerBar'

function Game() {
  const show = usePlaylist((player) => player.playerControlsShow)
  return (
    <canvas data-testid="game" tabIndex={-1} onFocus={show}>
      Game
    </canvas>
  )
}

test('a running game keeps the keys while the player uses the bar', async () => {
  ipcStandIn({ apiVantor: {} })
  render(
    <MemoryRouter>
      <PlaylistProvider>
        <Game />
        <PlayerBar />
      </PlaylistProvider>
    </MemoryRouter>,
  )
  const game = screen.getByTestId('game')
  await userEvent.click(game)
  for (const control of [screen.getByRole('button', { name: 'Mute' }), screen.getByLabelText('Volume')]) {
    await userEvent.click(control)
    expect(document.activeElement).toBe(game)
  }
})
