import { useSearchParams } from 'react-router'
import { WebEmulatorPlayer } from './WebEmulatorPlayer'
import { WebEmulatorPlayLayout } from './WebEmulatorPlayLayout'

/** Plays the file of the player's library that the address names. */
export function WebEmulatorPlayPage() {
  const [search] = useSearchParams()
  const gameId = search.get('id')
  return (
    <WebEmulatorPlayLayout>
      <WebEmulatorPlayer key={gameId} gameId={gameId} userFileId={search.get('userFileId')} />
    </WebEmulatorPlayLayout>
  )
}
