import { coreStart as start } from './coreStart'
import { testCardMachine } from './machines/testCard'

export const coreStart = (Module: never, about: never) => start(Module, testCardMachine, about)
