import { Judges } from './achievements/Judges'
import { coreStart as start } from './coreStart'
import { nesMachine } from './machines/nes'

export const coreStart = (Module: never, about: never) =>
  start(Module, nesMachine, about, (machine) => new Judges(machine))
