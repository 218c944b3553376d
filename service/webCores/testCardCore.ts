import { coreStart as start } from './coreStart'
import { testCardMachine } from './machines/testCard'

export const coreStart = (Module: never, heapTell: never, about: never) =>
  start(Module, heapTell, testCardMachine, about)
