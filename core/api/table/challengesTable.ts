/*
 * Maps the challenge operations to their HTTP calls and gives each a text for the case that it
 * fails. Rows that load a list carry it as `listOrThrow`, the others as `orThrow`, so a new row
 * has to choose by the shape of its answer. Most rows send a record or named fields; uploading
 * replays builds its body with a function that adds details of the client.
 */
import type { ChallengesCalls } from '../../../common/channel/challenges'
import type { Id } from '../../../common/records'
import { buildSettingsGet } from '../../system/buildSettings'
import { serviceTable } from './ServiceRow'

export const challengesTable = serviceTable<ChallengesCalls>()({
  setsGet: { call: 'GET /challenges/sets', sends: ['computerName'], listOrThrow: 'Could not load challenges.' },
  campaignsGet: { call: 'GET /challenges/campaigns', listOrThrow: 'Could not load challenge campaigns.' },
  setGet: { call: 'GET /challenges/sets/{setId}', orThrow: 'Could not load challenge set.' },
  romHashesGet: {
    call: 'GET /challenges/rom-hashes',
    sends: 'record',
    orThrow: 'Could not load supported ROM hashes.',
  },
  adminChallengesGet: {
    call: 'GET /challenges/admin/challenges',
    sends: 'record',
    listOrThrow: 'Could not load challenge drafts.',
  },
  raAchievementImport: {
    call: 'POST /challenges/ra-achievements/{raAchievementId}/import',
    sends: 'record',
    orThrow: 'Could not import RA achievement.',
  },
  challengeStatePut: {
    call: 'PUT /challenges/{challengeId}/state',
    sends: 'record',
    orThrow: 'Could not attach challenge state.',
  },
  challengeUpdate: {
    call: 'PUT /challenges/{challengeId}',
    sends: 'record',
    orThrow: 'Could not update challenge.',
  },
  stageConfigPut: {
    call: 'PUT /challenges/stages/{stageId}/config',
    sends: 'record',
    orThrow: 'Could not update challenge stage.',
  },
  challengePublish: { call: 'POST /challenges/{challengeId}/publish', orThrow: 'Could not publish challenge.' },
  challengeUnpublish: { call: 'POST /challenges/{challengeId}/unpublish', orThrow: 'Could not unpublish challenge.' },
  stageResultPost: {
    call: 'POST /challenges/stages/{stageId}/results',
    sends: ['elapsedFrames', 'livesRemaining', 'score'],
    orThrow: 'Could not submit challenge result.',
  },
  stageReplaysPost: {
    call: 'POST /challenges/stages/{stageId}/replays',
    // The stage's id is already in the path, so it is ignored here. The client fields come after
    // the spread and therefore win over fields of the same name in `replays`. The version is read
    // when a body is built, not when the module loads.
    sends: (_stageId: Id, replays: object) => ({
      ...replays,
      clientPlatform: 'DESKTOP',
      clientVersion: buildSettingsGet().version,
    }),
    orThrow: 'Could not upload challenge replays.',
  },
  challengeResultPost: {
    call: 'POST /challenges/{challengeId}/results',
    sends: ['elapsedFrames', 'score', 'stageId'],
    orThrow: 'Could not submit challenge result.',
  },
})
