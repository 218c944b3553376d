/*
 * Waits for `consoleLeave` and starts the program unless its answer is truthy.
 */
import { fileURLToPath } from 'node:url'
import { consoleLeave } from './start/consoleLeave'
import { programStart } from './start/programStart'

if (!(await consoleLeave())) programStart(fileURLToPath(import.meta.url))
