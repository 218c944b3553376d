/*
 * Starts the worker whose job is done by gamesMatchByDbCatalog.
 */
import { gamesMatchByDbCatalog } from './matchers/gamesMatchByDbCatalog'
import { workerStart } from './protocol/workerStart'

void workerStart('systemGamesMatchByDbCatalog', gamesMatchByDbCatalog)
