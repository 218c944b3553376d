import { coreStart as start } from './coreStart'
import { gameBoyMachine } from './machines/gameBoy'

export const coreStart = (Module: never, about: never) => start(Module, gameBoyMachine, about)
