/*
 * Puts a toolbar that keeps its height above the router's Outlet, which takes the rest of the
 * column. min-h-0 lets that area become smaller than its content, so a tall page cannot stretch
 * the layout.
 */
import { Outlet } from 'react-router'
import { CoverSizeControl } from './CoverSizeControl'
import { LetterShelf } from './LetterShelf'
import { SystemFilterToolbar } from './SystemFilterToolbar'

/** The toolbar stays while the player moves from one system to another. */
export function SystemsLayout() {
  return (
    <div className="flex h-full flex-col">
      <SystemsToolbar />
      <div className="min-h-0 flex-1">
        <Outlet />
      </div>
    </div>
  )
}

function SystemsToolbar() {
  return (
    <div
      role="toolbar"
      aria-label="Filters of the system"
      className="flex shrink-0 items-center gap-5 border-elevated border-b px-6 py-2.5"
    >
      <SystemFilterToolbar />
      <LetterShelf />
      <CoverSizeControl />
    </div>
  )
}
