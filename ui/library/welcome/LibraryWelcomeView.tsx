import { FolderPlus } from 'lucide-react'
import { ActionButton, TextButton } from '../../kit/ComponentKit'
import { formatNumber } from '../../kit/format/formatters'
import { PixelBackdrop } from '../../kit/PixelBackdrop'
import { Spinner } from '../../kit/Spinner'
import type { Loaded } from '../../state/loader/useLoaded'
import { CoversBackdrop } from './CoversBackdrop'

export interface LibraryGlance {
  gamesCount: number
  covers: string[]
}

interface LibraryWelcomeViewProps {
  userName: string | null
  library: Loaded<LibraryGlance>
  onFoldersOpen: () => void
}

export function LibraryWelcomeView({ userName, library, onFoldersOpen }: LibraryWelcomeViewProps) {
  const { value, isLoading, retry } = library
  const covers = value?.covers ?? []
  return (
    <section className="relative isolate flex h-full flex-col items-center justify-center overflow-hidden text-center [&>.pixel-backdrop]:animate-[kit-fade-in_600ms]">
      {covers.length > 0 && <CoversBackdrop covers={covers} />}
      {covers.length === 0 && (value || !isLoading) && <PixelBackdrop />}
      <h1 className="font-semibold text-5xl text-bright tracking-tight">
        {userName ? (
          <>
            Welcome, <span className="theme-gradient bg-clip-text text-transparent">{userName}</span>
          </>
        ) : (
          'Welcome'
        )}
      </h1>
      <div className="mt-4 flex h-16 flex-col items-center text-lg">
        {value && <p>{gamesText(value.gamesCount)}</p>}
        {value?.gamesCount === 0 && (
          <ActionButton className="mt-5 shrink-0" onClick={onFoldersOpen}>
            <FolderPlus size={17} aria-hidden /> Add your game folders
          </ActionButton>
        )}
        {!value && isLoading && <Spinner isLate size={24} />}
        {!value && !isLoading && (
          <>
            <p>Your library is out of reach.</p>
            <TextButton className="mt-2" onClick={retry}>
              Try again
            </TextButton>
          </>
        )}
      </div>
    </section>
  )
}

function gamesText(count: number): string {
  if (count === 0) return 'Your library is empty.'
  return `${formatNumber(count)} ${count === 1 ? 'game' : 'games'} in your library`
}
