import type { ChallengesCalls } from '../../common/channel/challenges'
import { challengesTable } from './table/challengesTable'
import { serviceClientOf } from './table/ServiceClient'

/** Timed challenges. Unlike the other clients, it throws when the service refuses. */
export class ChallengesApi extends serviceClientOf(challengesTable) implements ChallengesCalls {}
