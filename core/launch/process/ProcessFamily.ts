// The processes that a game on Windows has started, and what they have started. Each knows only the id of its parent, so
// one whose parent has ended is found only if that parent was noted before.
import { processAlive } from './processAlive'
import { processChildPidsWindows } from './windowsProcesses'

/** The clocks of Windows and of this program may differ a little. */
const CLOCK_DIFFERENCE_MS = 1000
const DEPTH_MAX = 4

export class ProcessFamily {
  readonly startedMs = Date.now() - CLOCK_DIFFERENCE_MS
  /** The newest first. */
  private members: number[] = []

  /** The processes that run, as far as they are noted. */
  get living(): number[] {
    return this.members.filter(processAlive)
  }

  /** Windows lists processes in the order in which they began. */
  add(pids: number[]) {
    this.members = [...new Set([...pids.toReversed(), ...this.members])]
  }

  /** Notes the children of all processes noted so far, and theirs. Returns false when Windows does not tell them. */
  async look(depth = DEPTH_MAX): Promise<boolean> {
    // One that has ended gets no more children, but its id may soon be that of another process.
    const ended = this.members.filter((pid) => !processAlive(pid))
    const children = await processChildPidsWindows(this.members, this.startedMs)
    if (!children) return false
    const hasNew = children.some((pid) => !this.members.includes(pid))
    this.members = this.members.filter((pid) => !ended.includes(pid))
    this.add(children)
    return hasNew && depth > 1 ? this.look(depth - 1) : true
  }
}
