/*
 * Starts the worker whose job is done by gamesMatchPc.
 */
import { gamesMatchPc } from './matchers/gamesMatchPc'
import { workerStart } from './protocol/workerStart'

void workerStart('systemGamesMatchPc', gamesMatchPc)
