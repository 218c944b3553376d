import type { Machine } from './Machine'
import { MEMORY } from './Machine'
import { type Settings, settingsRead } from './settings'

interface Cheat {
  code: string
  isOn: boolean
  /** Cheats without a code of the console name a place in its memory. */
  place: { address: number; value: number; length: number } | null
}

const HANDLED_BY_RETROARCH = '1'

function cheatRead(file: Settings, at: number): Cheat {
  const of = (name: string) => file[`cheat${at}_${name}`]
  const isPlace = of('handler') === HANDLED_BY_RETROARCH
  return {
    // Values are written with a backslash before each quote and backslash.
    code: (of('code') ?? '').replace(/\\(.)/g, '$1'),
    isOn: /^(1|true)$/i.test(of('enable') ?? ''),
    place: isPlace
      ? {
          address: Number(of('address')),
          value: Number(of('value')),
          length: 2 ** Math.max(0, Number(of('memory_search_size') ?? 3) - 3),
        }
      : null,
  }
}

/** The cheats of a file, each of which can be switched while the game runs. */
export class Cheats {
  private list: Cheat[] = []

  constructor(
    private readonly machine: Machine,
    private readonly isRuledOut: () => boolean,
  ) {}

  load(text: string) {
    if (this.isRuledOut()) return
    const file = settingsRead(text)
    this.list = Array.from({ length: Number(file.cheats ?? 0) }, (_, at) => cheatRead(file, at))
    this.apply()
  }

  toggle(index: number) {
    const cheat = this.list[index]
    if (!cheat) return
    cheat.isOn = !cheat.isOn
    this.apply()
  }

  apply() {
    const codes = this.list.filter(({ isOn, place }) => isOn && !place).map(({ code }) => code)
    this.machine.cheatsSet?.(codes.map((code) => code.split(/[+\s]+/).filter(Boolean)))
  }

  /** Once for each picture: the game changes its memory all the time. */
  memoryHold() {
    for (const { isOn, place } of this.list) {
      const memory = isOn && place && this.machine.memoryGet?.(MEMORY.SYSTEM)
      if (!memory) continue
      for (let at = 0; at < place.length; at++)
        if (place.address + at < memory.length) memory[place.address + at] = (place.value >>> (at * 8)) & 0xff
    }
  }
}
