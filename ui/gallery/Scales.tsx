/*
 * Puts the text sizes and the surfaces of the kit next to each other as samples. Each entry of the
 * two lists is a complete class string that is at once the look of a sample, its React key and, in
 * whole or in part, its caption, so no two entries of a list may be equal.
 */
import { Group } from './Group'

/**
 * The first class of an entry is printed as the sample's name, so the size class has to come
 * first.
 */
const typeSteps = [
  'text-title font-bold text-bright',
  'text-xl font-semibold text-bright',
  'text-lg font-semibold text-bright',
  'text-base',
  'text-sm',
  'text-compact',
  'text-xs text-steel',
  'text-2xs text-hint',
  'text-micro font-bold uppercase tracking-[0.12em] text-steel',
]

const depthSteps = [
  'rounded-card kit-card',
  'rounded-cover bg-elevated shadow-card',
  'rounded-cover bg-elevated shadow-raised',
  'rounded-control border border-line bg-menus shadow-floating',
  'rounded-dialog border border-line bg-base shadow-dialog',
  'rounded-control border border-control',
  'rounded-control focus-mark',
  'rounded-control bg-accent text-on-accent',
  'rounded-control theme-gradient-veiled',
]

/** The steps that `styles/main.css` offers, each under the classes that give it. */
export function Scales() {
  return (
    <>
      <Group title="Type" className="w-90">
        {typeSteps.map((classes) => (
          <p key={classes} className={`truncate ${classes}`}>
            {classes.split(' ')[0]} The quick brown fox
          </p>
        ))}
      </Group>
      <Group title="Depth, borders, corners" className="min-w-0 flex-1">
        <div className="grid grid-cols-3 gap-6 rounded-card bg-deep p-6">
          {depthSteps.map((classes) => (
            <div key={classes} className={`flex h-20 items-center justify-center px-3 text-center text-xs ${classes}`}>
              {classes}
            </div>
          ))}
        </div>
      </Group>
    </>
  )
}
