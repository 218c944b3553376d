/*
 * Stands in for the grid when a system shows no games, and offers the step that fits the cause. If
 * filters narrow the list, it offers to clear them. Otherwise it leads to the game folders and,
 * when there is something to say about unmatched files, to matching them as well.
 */
import type { ReactNode } from 'react'
import { useUnmatchedFiles } from '../../game/useUnmatchedFiles'
import { ActionButton, Button, PlainButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { PixelPicture } from '../../kit/PixelPicture'
import { usePagedUserGames } from '../../state/games/PagedUserGamesProvider'
import { FILTERS_NONE, FILTERS_UNMATCHED, isNarrowed } from '../../state/games/SystemFilters'
import { useSystemFilters, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

export function SystemGamesEmptyState() {
  const systemCode = useSystemCode()
  const filters = useSystemFilters(systemCode)
  const title = (
    <>
      No games found for <b>{systemCode}</b>
    </>
  )

  // Checked first, because an empty list under a filter does not tell whether the system has
  // games.
  if (isNarrowed(filters))
    return (
      <EmptyState
        className="h-full"
        picture={<PixelPicture name="lens" />}
        title={title}
        text={FILTERS_UNMATCHED}
        action={
          <Button onClick={() => useSystemFiltersStore.getState().updateSystemFilters(systemCode, FILTERS_NONE)}>
            Clear filters
          </Button>
        }
      />
    )
  return <NoGames systemCode={systemCode} title={title} />
}

/**
 * Kept apart so that unmatched files are looked up only when no filter explains the empty list.
 */
function NoGames({ systemCode, title }: { systemCode: string; title: ReactNode }) {
  const { navigate } = useHistoryNavigate()
  const { refresh } = usePagedUserGames()
  // Takes the refresh of the game list along, so that the list can be loaded anew from there.
  const unmatched = useUnmatchedFiles(systemCode, refresh)
  // Encoded because the code becomes part of a query, where a character such as & would cut it
  // short.
  const foldersOpen = () => navigate(`/settings/folders?systemCode=${encodeURIComponent(systemCode)}`)
  // The text decides the buttons: with one, matching comes first and the folders second; without
  // one, the folders are the only offer.
  return (
    <EmptyState
      className="h-full"
      picture={<PixelPicture name="cartridge" />}
      title={title}
      text={unmatched.text}
      action={
        unmatched.text ? (
          <>
            <ActionButton onClick={unmatched.matchOpen}>Match Games</ActionButton>
            <PlainButton onClick={foldersOpen}>Edit game folders</PlainButton>
          </>
        ) : (
          <Button onClick={foldersOpen}>Edit game folders</Button>
        )
      }
    />
  )
}
