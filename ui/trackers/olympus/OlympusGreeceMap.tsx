/*
 * Draws two layers in one coordinate space: SVG lines for the links, then a marker for each
 * region. The 100 by 100 view box is stretched without keeping its proportions, so a line end and
 * a marker's percentage can use the same x and y.
 */
import { OLYMPUS_REGION_LINKS, OLYMPUS_REGIONS } from './olympusTables'

interface OlympusGreeceMapProps {
  regionId: number | null
  visited: ReadonlySet<number>
}

/** The regions of the game and the ways between them. Where the player has been is lit. */
export const OlympusGreeceMap = ({ regionId, visited }: OlympusGreeceMapProps) => (
  <div className="olympus-map">
    <svg viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden="true">
      {OLYMPUS_REGION_LINKS.map(({ between: [one, other], isSea }) => {
        // Regions are found by position here but looked up by id in `visited`, so a region's id
        // must equal its place in the table.
        const [from, to] = [OLYMPUS_REGIONS[one]!, OLYMPUS_REGIONS[other]!]
        return (
          <line
            key={`${one} ${other}`}
            x1={from.x}
            y1={from.y}
            x2={to.x}
            y2={to.y}
            data-sea={isSea}
            data-lit={(visited.has(one) && visited.has(other)) || undefined}
          />
        )
      })}
    </svg>
    {OLYMPUS_REGIONS.map(({ id, name, gods, x, y, label }) => (
      <div
        key={id}
        title={`${name} · ${gods}`}
        className="olympus-region"
        data-label={label}
        data-lit={visited.has(id) || undefined}
        data-current={id === regionId || undefined}
        style={{ left: `${x}%`, top: `${y}%` }}
      >
        <i />
        <span>{name}</span>
      </div>
    ))}
  </div>
)
