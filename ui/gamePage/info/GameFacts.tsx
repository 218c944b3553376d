/*
 * Turns the record of a game into a list of labelled facts. Developers and publishers keep their
 * rows and show a dash when no name is left, while genres and collections disappear when there are
 * none. Lists missing from the record count as empty.
 */
import type { ReactNode } from 'react'
import { CollectionType, TagCategoryType } from '../../../common/enumerations'
import type { Game } from '../../../common/records'
import { ScreenLink } from '../../state/navigation/ScreenLink'

const GENRES_LIMIT = 6

/** Who made the game, and what it belongs to. */
export function GameFacts({ game }: { game: Game }) {
  const tags = (game.tags ?? []).filter(({ type }) => type === TagCategoryType.GENRE)
  // Repeats go before the cut, so they do not use up any of the six places; the first-seen order
  // stays.
  const genres = [...new Set(tags.map(({ name }) => name))].slice(0, GENRES_LIMIT)
  const collections = (game.collections ?? []).filter(({ type }) => type === CollectionType.COLLECTION)
  // "ID SOFTWARE, INC." becomes "Id Software Inc". A name without letters or digits becomes empty
  // and is dropped here, or the joined line would have a stray comma.
  const names = (makers: { name: string }[]) => makers.map(({ name }) => displayNameCase(name)).filter(Boolean)
  return (
    <dl className="game-facts">
      <Fact label="Developers">
        {names((game.gameDevelopers ?? []).map(({ developer }) => developer)).join(', ') || '—'}
      </Fact>
      <Fact label="Publishers">
        {names((game.gamePublishers ?? []).map(({ publisher }) => publisher)).join(', ') || '—'}
      </Fact>
      {genres.length > 0 && <Fact label="Genre">{genres.join(' · ')}</Fact>}
      {collections.length > 0 && (
        <Fact label="Collections">
          {collections.map(({ id, name }) => (
            <ScreenLink key={id} to={`/library/collections?id=${id}`} className="block text-left">
              {name}
            </ScreenLink>
          ))}
        </Fact>
      )}
    </dl>
  )
}

const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="min-w-0">
    <dt className="game-fact-label">{label}</dt>
    <dd className="text-bright">{children}</dd>
  </div>
)

/** The catalogue has many names in capitals. */
export const displayNameCase = (name: string): string =>
  (name.toLowerCase().match(/[\p{L}\p{M}\p{N}]+(?:['’][\p{L}\p{M}]+)*/gu) ?? [])
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
