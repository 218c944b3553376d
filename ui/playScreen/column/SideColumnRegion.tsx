/*
 * Draws the column beside the game. Always-on columns stay mounted while another one or none is
 * shown, merely hidden, so their state and polling go on; the others are mounted only while
 * chosen.
 */
import './column.css'
import { useSideColumn } from './useSideColumn'

/** The column to the left of the running game's picture. */
export function SideColumnRegion({ width }: { width: number }) {
  const { available, column, artUrl } = useSideColumn()
  return (
    <aside aria-label={column?.label} className="side-column" style={{ width }}>
      {available
        .filter((each) => each === column || each.isAlwaysOn)
        .map(({ id, Column }) => (
          <div key={id} className="side-column-content" hidden={id !== column?.id}>
            <Column />
          </div>
        ))}
      {artUrl && <img src={artUrl} alt="" className="side-column-bezel" draggable={false} />}
    </aside>
  )
}
