import { Judges } from './achievements/Judges'
import { coreStart as start } from './coreStart'
import { gameBoyMachine } from './machines/gameBoy'

export const coreStart = (Module: never, heapTell: never, about: never) =>
  start(Module, heapTell, gameBoyMachine, about, (machine) => new Judges(machine))
