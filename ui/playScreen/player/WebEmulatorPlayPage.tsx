import { useSearchParams } from 'react-router'
import { WebEmulatorPlayer } from './WebEmulatorPlayer'
import { WebEmulatorPlayLayout } from './WebEmulatorPlayLayout'

/** Plays the game file that the address names. */
export function WebEmulatorPlayPage() {
  const [search] = useSearchParams()
  const gameId = search.get('id')
  return (
    <WebEmulatorPlayLayout>
      <WebEmulatorPlayer key={gameId} gameId={gameId} userFileId={search.get('userFileId')} />
    </WebEmulatorPlayLayout>
  )
}
