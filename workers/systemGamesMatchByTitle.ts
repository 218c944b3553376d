/*
 * Starts the worker whose job is done by gamesMatchByTitle.
 */
import { gamesMatchByTitle } from './matchers/gamesMatchByTitle'
import { workerStart } from './protocol/workerStart'

void workerStart('systemGamesMatchByTitle', gamesMatchByTitle)
