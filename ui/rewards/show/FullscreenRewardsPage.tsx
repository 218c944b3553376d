/*
 * Opens the reward named by the slug in the address and leads back to the list it belongs to. For
 * the one campaign that has a show, it waits until the achievements tell whether the player may
 * see it, then hands over the sets and their pictures. Meanwhile the player's music and the player
 * bar step aside, and both return when that part is unmounted. Every way out by button or "back"
 * goes through the same function, which also tidies the navigation history.
 */
import { ArrowLeft } from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { Navigate, useNavigate, useSearchParams } from 'react-router'
import { SUMMIT_TRIALS } from '../../../common/challenges/summitTrials'
import { useInputScope } from '../../input/useInputScope'
import { ActionButton } from '../../kit/ComponentKit'
import { Spinner } from '../../kit/Spinner'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { useCampaignRewardsPreview } from '../../state/account/useCampaignRewardsPreview'
import { useAchievements } from '../../state/achievements/AchievementsStore'
import { BIG_PICTURE_REWARDS_ROUTE, pathTrimmed } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { challengeSetLoader, challengeSetsLoader } from '../../state/challenges/ChallengeSetsStore'
import { useLoaded, useLoadedAll } from '../../state/loader/useLoaded'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'
import { CampaignVictoryShow } from './CampaignVictoryShow'
import { victoryAchievedSetsBuild, victorySetCardsBuild, victorySetsOf, victoryUnlockedView } from './victorySets'

const LIBRARY_REWARDS_ROUTE = '/library/rewards/'

/** The reward of a campaign that the player has completed. */
export function FullscreenRewardsPage() {
  const [query] = useSearchParams()
  const rewardsOpen = useRewardsReturn()
  const [isLeaving, setIsLeaving] = useState(false)
  const rewardsReturn = () => {
    // The running show would hold up the next page, which React draws only when nothing else is to be drawn.
    setIsLeaving(true)
    rewardsOpen()
  }
  // Only "back" is claimed here. For every other action the answer is false.
  useInputScope((action) => {
    if (action === 'back') rewardsReturn()
    return action === 'back'
  })
  // Stays true once set, so nothing of the show is drawn again before the route changes.
  if (isLeaving) return null
  if (query.get('slug') === SUMMIT_TRIALS.groupSlug) return <CampaignVictoryPage onLeave={rewardsReturn} />
  return (
    <div className="flex h-full flex-col items-center justify-center gap-6">
      <p className="text-steel">This campaign reward experience is not available yet.</p>
      <ActionButton onClick={rewardsReturn}>
        <ArrowLeft size={16} aria-hidden /> Back to rewards
      </ActionButton>
    </div>
  )
}

/** Where the player chose his reward: the TV mode has a page of its own. */
const useRewardsRoute = () =>
  useBigPictureStore((state) => state.isActive) ? BIG_PICTURE_REWARDS_ROUTE : LIBRARY_REWARDS_ROUTE

function useRewardsReturn() {
  const navigate = useNavigate()
  const route = useRewardsRoute()
  return () => {
    // Both stores are read at the moment of leaving, so the history is up to date and the page is
    // not drawn again whenever it changes.
    const { skipNextBigPictureTransition } = useBigPictureStore.getState()
    const { history, popNavHistory } = useNavHistoryStore.getState()
    // Has to be asked for before the navigation it applies to.
    if (route === BIG_PICTURE_REWARDS_ROUTE) skipNextBigPictureTransition()
    // Otherwise the next "back" would lead from the rewards to the rewards.
    if (pathTrimmed(history.at(-1) ?? '') === pathTrimmed(route)) popNavHistory()
    navigate(route)
  }
}

function CampaignVictoryPage({ onLeave }: { onLeave: () => void }) {
  const { isLoading, isUnlocked, ...show } = useCampaignVictoryData()
  const rewardsRoute = useRewardsRoute()
  // Called here and not in the page above, so that a slug without a show leaves music and bar
  // alone. It takes effect even while the spinner is shown.
  usePlayerAside()
  // Locked is decided only after loading, or an earned reward would be turned away too early. If
  // loading fails, an empty catalog is judged. The entry is replaced, so that going back does not
  // lead here and away again.
  if (!isLoading && !isUnlocked) return <Navigate to={rewardsRoute} replace />
  // Reached only while the answer is unknown. Sets that are still loading do not hold up the show.
  if (!isUnlocked) return <Spinner className="h-full" />
  return <CampaignVictoryShow {...show} onLeave={onLeave} />
}

/** What has not been loaded is missing from the show, which goes on without it. */
function useCampaignVictoryData() {
  const canPreview = useCampaignRewardsPreview()
  const achievements = useAchievements()
  const { value: sets } = useLoaded(challengeSetsLoader)
  // Keeps the same list of ids between renders as long as the sets are the same.
  const setIds = useMemo(() => victorySetsOf(sets ?? []).map(({ id }) => id), [sets])
  // The infinite age means that a set already loaded is used however old it is.
  const { states } = useLoadedAll(challengeSetLoader, setIds, { maxAgeMs: Number.POSITIVE_INFINITY })
  return useMemo(() => {
    // Sets without a value are left out, and the lookup by id then gives undefined for them.
    const setById = new Map(states.flatMap(({ value }) => (value ? [[value.id, value]] : [])))
    return {
      isLoading: achievements.isLoading && !achievements.value,
      isUnlocked: victoryUnlockedView(achievements.value?.catalog ?? [], canPreview),
      sets: victorySetCardsBuild(sets ?? []),
      achievedSets: victoryAchievedSetsBuild(sets ?? [], (id) => setById.get(id), canPreview),
    }
  }, [achievements, canPreview, sets, states])
}

/** The player's own music waits, and comes back as it was, paused. So does the player bar. */
function usePlayerAside() {
  const canPreview = useCampaignRewardsPreview()
  const barToggle = usePlaylist((player) => player.playerControlsToggle)
  const queueRestore = usePlaylist((player) => player.playlistIsolatedPlaybackRestore)
  const isBarShown = usePlaylist((player) => player.playerControlsIsVisible)
  // Only the first value is kept. The effect below hides the bar, after which the current value
  // would no longer tell how it was before.
  const [wasBarShown] = useState(isBarShown)
  useEffect(() => {
    // In a preview the bar stays, so that the song can be controlled from it.
    if (!canPreview) barToggle(false)
  }, [canPreview, barToggle])
  useEffect(
    () => () => {
      // This cleanup has an effect of its own, so that a change of the preview right does not give
      // the queue back in the middle of the show.
      queueRestore()
      barToggle(wasBarShown)
    },
    [queueRestore, barToggle, wasBarShown],
  )
}
