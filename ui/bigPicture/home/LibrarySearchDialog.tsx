/*
 * Connects the shared search dialog to the player's library. The typed title goes through a keyed
 * loader, which asks for one short page of games and turns each into a match. The dialog lists
 * these matches, and the aside counts the same matches by system. A chosen match goes to the
 * caller as its id and system code, while submitting and closing pass straight through, so the
 * caller decides where each of them leads.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { SearchDialog, type SearchDialogTexts, SearchFacts, type SearchMatch } from '../../bigPictureKit/SearchDialog'
import { systemCountsGet } from '../../bigPictureKit/systemCounts'
import { gameCoverSource } from '../../game/GameCoverImage'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'

/**
 * The system travels with each match because both the counts in the aside and the opening of the
 * game need it.
 */
interface GameMatch extends SearchMatch {
  systemCode: SystemCodeType
}

const LIMIT = 10
/**
 * Caps only the lines per system; "All systems" still counts every match that was fetched, so the
 * lines below it can add up to less.
 */
const SYSTEMS_SHOWN = 6

/**
 * Created once for the module, so that every opening of the dialog passes the same loader.
 */
const matchesLoader = keyedLoaderCreate('[LibrarySearchDialog] The search failed', async (title: string) => {
  const answer = await ipc.apiVantor.gamesSearch({ title, limit: LIMIT, page: 1 })
  return apiListOrThrow(answer, 'Search failed.').map(
    ({ game }): GameMatch => ({
      id: game.id,
      title: game.title,
      systemCode: game.systemCode,
      pictureUrl: gameCoverSource(game),
      facts: (
        <>
          <span className="bp-chip">{game.systemCode}</span>
          <span className="w-14 text-right tabular-nums">{game.year ?? '—'}</span>
        </>
      ),
    }),
  )
})

const texts: SearchDialogTexts = {
  heading: 'Search library',
  placeholder: 'Type a game title',
  hint: 'Search across your game library by title. Suggestions appear after two characters.',
  noMatches: 'No games found. Submit the search to view the full results page.',
  openLabel: 'Open game',
  matchName: 'Fuzzy match',
  tips: [
    { label: 'Search titles', value: 'Game name' },
    { label: 'Use numbers', value: '123 · #' },
    { label: 'Full results', value: 'Search key' },
  ],
}

interface LibrarySearchDialogProps {
  onSelect: (gameId: string, systemCode: SystemCodeType) => void
  onSubmit: (text: string) => void
  onClose: () => void
}

/** Finds a game of the library by its title. */
export const LibrarySearchDialog = ({ onSelect, ...dialog }: LibrarySearchDialogProps) => (
  <SearchDialog
    {...dialog}
    texts={texts}
    loader={matchesLoader}
    onSelect={({ id, systemCode }) => onSelect(id, systemCode)}
    renderAside={(matches) => (
      <SearchFacts
        heading="Matches by system"
        facts={[
          { label: 'All systems', value: matches.length },
          ...systemCountsGet(matches)
            .slice(0, SYSTEMS_SHOWN)
            .map(({ systemCode, count }) => ({ label: systemCode, value: count })),
        ]}
      />
    )}
  />
)
