import { fileURLToPath } from 'node:url'
import { programStart } from './start/programStart'

programStart(fileURLToPath(import.meta.url))
