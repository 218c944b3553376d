import { CircleAlert } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { usePressPause } from '../../input/usePressPause'
import { ActionButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { usePanelInput } from '../../webEmulator/panels/usePanelInput'

interface PlayerTroubleProps {
  title: string
  text: string
  onExit(): unknown
}

/** Replaces the picture of a game that cannot be played, and says why. */
export function PlayerTrouble({ title, text, onExit }: PlayerTroubleProps) {
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => ref.current?.querySelector('button')?.focus(), [])
  const isAfterPause = usePressPause()
  const leave = () => void (isAfterPause() && onExit())
  usePanelInput({ confirm: leave, back: leave })
  return (
    <div ref={ref} className="player-cover" role="alert">
      <EmptyState
        picture={<CircleAlert size={56} strokeWidth={1.5} className="text-danger" aria-hidden />}
        title={title}
        text={text}
        action={<ActionButton onClick={() => void onExit()}>Exit</ActionButton>}
      />
    </div>
  )
}
