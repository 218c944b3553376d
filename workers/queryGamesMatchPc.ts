/*
 * Runs `typedTitleMatch` on the job's input and posts its matches back.
 */
import { typedTitleMatch } from './matchers/typedTitleMatch'
import { workerStart } from './protocol/workerStart'

void workerStart('queryGamesMatchPc', typedTitleMatch)
