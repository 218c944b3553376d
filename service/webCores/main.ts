// Bundled into the script of every core that the local service offers.
import { coreStart as start } from './coreStart'
import { nesMachine } from './machines/nes'
import { testCardMachine } from './machines/testCard'

export const coreStart = (Module: never, { kind, name }: { kind: 'nes' | 'testCard'; name: string }) =>
  start(Module, kind === 'nes' ? nesMachine : testCardMachine(name), name)
