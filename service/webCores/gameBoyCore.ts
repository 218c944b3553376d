import { Judges } from './achievements/Judges'
import { coreStart as start } from './coreStart'
import { gameBoyMachine } from './machines/gameBoy'

export const coreStart = (Module: never, about: never) =>
  start(Module, gameBoyMachine, about, (machine) => new Judges(machine))
