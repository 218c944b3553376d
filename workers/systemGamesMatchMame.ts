/*
 * Starts the worker whose job is done by gamesMatchMame.
 */
import { gamesMatchMame } from './matchers/gamesMatchMame'
import { workerStart } from './protocol/workerStart'

void workerStart('systemGamesMatchMame', gamesMatchMame)
