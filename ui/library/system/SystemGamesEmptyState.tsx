import { Button } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { PixelPicture } from '../../kit/PixelPicture'
import { SYSTEM_FILTERS_DEFAULTS, type SystemFilters } from '../../state/games/SystemFilters'
import { useSystemFilters, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

/** Everything that keeps games out of the list. */
const narrowing = ['genre', 'retroAchievements', 'cheats', 'ratingMin', 'startingLetter'] as const
const FILTERS_NONE: Partial<SystemFilters> = Object.fromEntries(
  narrowing.map((field) => [field, SYSTEM_FILTERS_DEFAULTS[field]]),
)

export function SystemGamesEmptyState() {
  const systemCode = useSystemCode()
  const filters = useSystemFilters(systemCode)
  const { navigate } = useHistoryNavigate()
  const isNarrowed = narrowing.some((field) => filters[field] !== SYSTEM_FILTERS_DEFAULTS[field])
  const title = (
    <>
      No games found for <b>{systemCode}</b>
    </>
  )

  if (isNarrowed)
    return (
      <EmptyState
        className="h-full"
        picture={<PixelPicture name="lens" />}
        title={title}
        text="None of your games passes these filters."
        action={
          <Button onClick={() => useSystemFiltersStore.getState().updateSystemFilters(systemCode, FILTERS_NONE)}>
            Clear filters
          </Button>
        }
      />
    )
  return (
    <EmptyState
      className="h-full"
      picture={<PixelPicture name="cartridge" />}
      title={title}
      action={
        <Button onClick={() => navigate(`/settings/folders?systemCode=${encodeURIComponent(systemCode)}`)}>
          Edit game folders
        </Button>
      }
    />
  )
}
