import './column.css'
import type { MouseEvent } from 'react'
import { useSideColumn } from './useSideColumn'

/** What a press gives the keys to. A press on anything else leaves them with the game. */
const KEY_TAKERS = [
  'input:not([type="checkbox"], [type="radio"])',
  'textarea',
  'select',
  '[contenteditable]',
  '[aria-haspopup]',
  '[tabindex="0"]:not(button, a)',
].join()

const keysKeep = (event: MouseEvent) => {
  if (event.target instanceof Element && !event.target.closest(KEY_TAKERS)) event.preventDefault()
}

/** What stands to the left of the running game. */
export function SideColumnRegion({ width }: { width: number }) {
  const { available, column, artUrl } = useSideColumn()
  return (
    <aside aria-label={column?.label} className="side-column" style={{ width }} onMouseDown={keysKeep}>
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
