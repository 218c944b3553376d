import './coversBackdrop.css'

const CELLS_COUNT = 60

/** A wall of covers, far behind the text. A small library repeats itself. */
export function CoversBackdrop({ covers }: { covers: string[] }) {
  const cells = Array.from({ length: CELLS_COUNT }, (_, at) => covers[at % covers.length])
  return (
    <div aria-hidden="true" className="covers-backdrop">
      <div className="covers-backdrop-wall">
        {cells.map((url, at) => (
          <img
            // biome-ignore lint/suspicious/noArrayIndexKey: the same cover can stand in several cells, and none moves.
            key={at}
            src={url}
            alt=""
            draggable={false}
            onLoad={({ currentTarget }) => currentTarget.setAttribute('data-loaded', '')}
          />
        ))}
      </div>
    </div>
  )
}
