import { PageCanvas } from '../../../kit/PageCanvas'
import { useScrollerPlace } from '../../../state/navigation/useScrollerPlace'
import { MusicQuizHeader } from './MusicQuizHeader'
import { MusicQuizSection } from './MusicQuizSection'

export function LibraryQuizIndexPage() {
  const { ref } = useScrollerPlace()
  return (
    <div className="h-full px-6">
      <PageCanvas settingsCanvas bleedRight forwardRef={ref}>
        <MusicQuizHeader
          title="Music Quiz"
          subtitle="Choose a quiz from the list. Guess each game before the timer runs out."
        />
        <MusicQuizSection showHeading={false} />
      </PageCanvas>
    </div>
  )
}
