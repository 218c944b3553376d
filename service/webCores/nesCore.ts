import { Judges } from './achievements/Judges'
import { coreStart as start } from './coreStart'
import { nesMachine } from './machines/nes'

export const coreStart = (Module: never, heapTell: never, about: never) =>
  start(Module, heapTell, nesMachine, about, (machine) => new Judges(machine))
