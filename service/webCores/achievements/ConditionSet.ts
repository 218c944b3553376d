// The language in which RetroAchievements and challenges say when something is reached. A definition has a core group
// and alternatives to it; in each, conditions follow one another, and some of them only prepare the next one.
import type { Condition as Definition } from '@cruncheevos/core'
import { type GameMemory, type MemoryValue, SIZES } from './GameMemory'

/** Why a definition was refused. A condition that is not supported refuses the whole definition. */
export const REFUSAL = { UNREADABLE: 1, UNSUPPORTED: 2, NO_SUCH_MEMORY: 3 }

export class DefinitionRefused extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

const bcdRead = (value: number) =>
  [...value.toString(16)].reduce((sum, digit) => sum * 10 + Number.parseInt(digit, 16), 0)

const comparisons: Record<string, (left: number, right: number) => boolean> = {
  '=': (left, right) => left === right,
  '!=': (left, right) => left !== right,
  '<': (left, right) => left < right,
  '<=': (left, right) => left <= right,
  '>': (left, right) => left > right,
  '>=': (left, right) => left >= right,
}
const calculations: Record<string, (left: number, right: number) => number> = {
  '': (left) => left,
  '+': (left, right) => left + right,
  '-': (left, right) => left - right,
  '*': (left, right) => Math.imul(left, right),
  '/': (left, right) => (right ? Math.floor(left / right) : 0),
  '%': (left, right) => (right ? left % right : 0),
  '&': (left, right) => left & right,
  '^': (left, right) => left ^ right,
}

/** These give a value to a condition after them, and are neither true nor false. */
const VALUE_FLAGS = ['AddSource', 'SubSource', 'AddAddress', 'Remember']
/** These only prepare the condition after them. */
const JOINING_FLAGS = [...VALUE_FLAGS, 'AddHits', 'SubHits', 'AndNext', 'OrNext', 'ResetNextIf']
const MEASURING = ['Measured', 'Measured%']

/**
 * The pointer is 0 unless an AddAddress stands before; `remembered` is what the last Remember of the group has stored.
 */
type Operand = (pointer: number, remembered: number) => number

function operandCreate({ type, size, value }: Definition['lvalue'], memory: GameMemory, isPointedTo: boolean): Operand {
  if (type === 'Value' || type === '') return () => value
  if (type === 'Recall') return (_, remembered) => remembered
  const known = SIZES[size]
  const read = {
    Mem: ({ now }: MemoryValue) => now,
    Delta: ({ before }: MemoryValue) => before,
    Prior: ({ prior }: MemoryValue) => prior,
    BCD: ({ now }: MemoryValue) => bcdRead(now),
    Invert: ({ now }: MemoryValue) => (~now & known!.mask) >>> 0,
  }[type as string]
  if (!known || !read) throw new DefinitionRefused(REFUSAL.UNSUPPORTED, `${type} ${size} is not supported`)
  if (isPointedTo) {
    const own = memory.pointedValueCreate(known)
    return (pointer) => {
      own.update((pointer + value) >>> 0)
      return read(own)
    }
  }
  if (!memory.has(value) || !memory.has(value + known.length - 1))
    throw new DefinitionRefused(REFUSAL.NO_SUCH_MEMORY, `The game has no memory at ${value.toString(16)}`)
  const shared = memory.valueGet(value, size)
  return () => read(shared)
}

class Condition {
  hits = 0
  /** The result of the latest `read`. */
  value = 0
  isMet = false
  readonly flag: string
  readonly target: number
  /** The value at which a measured condition is complete. */
  readonly goal: number
  readonly isComparison: boolean
  private readonly left: Operand
  private readonly right: Operand
  private readonly compare: (left: number, right: number) => boolean
  private readonly calculate: (left: number, right: number) => number

  constructor({ flag, lvalue, cmp, rvalue, hits }: Definition, memory: GameMemory, isPointedTo: boolean) {
    this.flag = flag
    this.target = hits
    this.goal = hits || (rvalue.type === 'Value' ? rvalue.value : 0)
    this.left = operandCreate(lvalue, memory, isPointedTo)
    this.right = operandCreate(rvalue, memory, isPointedTo)
    this.isComparison = cmp in comparisons
    this.compare = comparisons[cmp] ?? (() => true)
    this.calculate = calculations[cmp] ?? calculations['']!
  }

  /** The value is the left side, changed by the right one where the two are no comparison. */
  read(pointer: number, remembered: number, added: number) {
    const [left, right] = [this.left(pointer, remembered), this.right(pointer, remembered)]
    this.value = (this.calculate(left, right) + added) >>> 0
    this.isMet = this.compare(this.value, right >>> 0)
  }
}

interface Outcome {
  isTrue: boolean
  hits: number
  value: number
}

/** A condition with the joining conditions before it. */
class Chain {
  readonly last: Condition

  constructor(readonly conditions: Condition[]) {
    this.last = conditions.at(-1)!
  }

  /** Judges what the conditions have read in this frame, and counts their hits. */
  test(): Outcome {
    let hitsAdded = 0
    let [andNext, orNext, resetNext] = [true, false, false]
    let outcome: Outcome = { isTrue: false, hits: 0, value: 0 }
    for (const condition of this.conditions) {
      const { flag, target, value, isMet } = condition
      if (VALUE_FLAGS.includes(flag)) continue
      let isTrue = (isMet && andNext) || orNext
      ;[andNext, orNext] = [true, false]
      if (resetNext) {
        condition.hits = 0
        isTrue = false
      } else if (isTrue) {
        if (!target || condition.hits < target) condition.hits++
        isTrue = condition.hits >= target
      } else isTrue = target > 0 && condition.hits >= target
      if (flag === 'AddHits' || flag === 'SubHits') {
        hitsAdded += flag === 'AddHits' ? condition.hits : -condition.hits
        resetNext = false
      } else if (flag === 'ResetNextIf') resetNext = isTrue
      else if (flag === 'AndNext') andNext = isTrue
      else if (flag === 'OrNext') orNext = isTrue
      else {
        const hits = Math.max(0, condition.hits + hitsAdded)
        outcome = { isTrue: hitsAdded && target ? hits >= target : isTrue, hits, value }
      }
    }
    return outcome
  }
}

export interface Judgement {
  isTrue: boolean
  isPaused: boolean
  /** All conditions are true except those with the Trigger flag. */
  isPrimed: boolean
  /** A ResetIf condition is true: all hit counts start again at 0. */
  isReset: boolean
  /** Null without a Measured condition, and while a MeasuredIf condition is false. */
  measured: number | null
}

class Group {
  /** In the order of the definition, which decides what a Remember condition applies to. */
  private readonly chains: Chain[] = []
  private readonly pauses: Chain[]
  private readonly others: Chain[]

  constructor(
    definitions: Definition[],
    memory: GameMemory,
    private readonly isValue: boolean,
  ) {
    let open: Condition[] = []
    for (const [at, definition] of definitions.entries()) {
      open.push(new Condition(definition, memory, definitions[at - 1]?.flag === 'AddAddress'))
      if (JOINING_FLAGS.includes(definition.flag)) continue
      this.chains.push(new Chain(open))
      open = []
    }
    // Joining conditions at the end of a group have nothing to join. Published achievements contain them, so they are
    // ignored.
    this.pauses = this.chains.filter(({ last }) => last.flag === 'PauseIf')
    this.others = this.chains.filter(({ last }) => last.flag !== 'PauseIf')
  }

  get conditions(): Condition[] {
    return [...this.pauses, ...this.others].flatMap(({ conditions }) => conditions)
  }
  get goal(): number {
    return this.others.find(({ last }) => MEASURING.includes(last.flag))?.last.goal ?? 0
  }

  test(): Judgement {
    this.read()
    const judgement: Judgement = { isTrue: true, isPaused: false, isPrimed: true, isReset: false, measured: null }
    for (const pause of this.pauses) {
      if (pause.test().isTrue) return { ...judgement, isTrue: false, isPaused: true, isPrimed: false }
      if (!pause.last.target) pause.last.hits = 0
    }
    let isMeasured = true
    for (const chain of this.others) {
      const { flag, target, isComparison } = chain.last
      const { isTrue, hits, value } = chain.test()
      if (flag === 'ResetIf') {
        judgement.isReset ||= isTrue
        judgement.isTrue &&= !isTrue
        continue
      }
      if (flag === 'MeasuredIf') isMeasured &&= isTrue
      if (MEASURING.includes(flag)) {
        const isCounted = target > 0 || (this.isValue && isComparison)
        judgement.measured = isCounted ? hits : value
      }
      judgement.isTrue &&= isTrue
      if (flag !== 'Trigger') judgement.isPrimed &&= isTrue
    }
    if (!isMeasured) judgement.measured = null
    return judgement
  }

  /**
   * Also while the group is paused: a value behind a pointer is compared with that of the frame before, and a frame left
   * out would make an old change look like a new one.
   */
  private read() {
    let [added, pointer, remembered] = [0, 0, 0]
    for (const { conditions } of this.chains)
      for (const condition of conditions) {
        const { flag } = condition
        const isPart = flag === 'AddAddress' || flag === 'AddSource' || flag === 'SubSource'
        condition.read(pointer, remembered, isPart ? 0 : added)
        pointer = flag === 'AddAddress' ? condition.value : 0
        if (flag === 'AddSource') added += condition.value
        else if (flag === 'SubSource') added -= condition.value
        else if (flag !== 'AddAddress') added = 0
        if (flag === 'Remember') remembered = condition.value
      }
  }
}

export class ConditionSet {
  private readonly core: Group
  private readonly alternatives: Group[]

  /** A value, other than a trigger, counts how often its comparison was true. */
  constructor(definitions: Definition[][], memory: GameMemory, isValue = false) {
    const [core = [], ...alternatives] = definitions
    this.core = new Group(core, memory, isValue)
    this.alternatives = alternatives.map((group) => new Group(group, memory, isValue))
    if (!this.conditions.length) throw new DefinitionRefused(REFUSAL.UNREADABLE, 'There is no condition')
  }

  get goal(): number {
    return Math.max(...this.groups.map(({ goal }) => goal))
  }
  get hits(): number[] {
    return this.conditions.map(({ hits }) => hits)
  }
  set hits(numbers: number[]) {
    for (const [at, condition] of this.conditions.entries()) condition.hits = numbers[at] ?? 0
  }

  /** Call it exactly once for each frame, because it counts hits. */
  test(): Judgement {
    const core = this.core.test()
    // Every group is tested, also when an earlier one is true already: each counts its own hits.
    const others = this.alternatives.map((group) => group.test())
    const isSome = (name: 'isTrue' | 'isPrimed') => !others.length || others.some((other) => other[name])
    const isReset = [core, ...others].some((judgement) => judgement.isReset)
    const measured = [core, ...others].flatMap((judgement) => judgement.measured ?? [])
    return {
      isTrue: core.isTrue && isSome('isTrue') && !isReset,
      isPaused: core.isPaused || (others.length > 0 && others.every(({ isPaused }) => isPaused)),
      isPrimed: core.isPrimed && isSome('isPrimed') && !isReset,
      isReset,
      measured: measured.length ? Math.max(...measured) : null,
    }
  }

  private get groups(): Group[] {
    return [this.core, ...this.alternatives]
  }
  private get conditions(): Condition[] {
    return this.groups.flatMap(({ conditions }) => conditions)
  }
}
