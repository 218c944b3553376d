/*
 * Joins the endpoint lists of the separate areas into the one list that this module exports. It
 * holds no logic of its own: the lists are built in their modules, imported here and spread in
 * when the module loads.
 */
import type { Endpoint } from '../http/endpoint'
import { achievementEndpoints } from './achievements/achievementEndpoints'
import { profileEndpoints } from './achievements/profileEndpoints'
import { appEndpoints } from './appEndpoints'
import { bannerEndpoints } from './bannerEndpoints'
import { authorEndpoints } from './challenges/authorEndpoints'
import { challengeEndpoints } from './challenges/challengeEndpoints'
import { cheatEndpoints } from './cheatEndpoints'
import { collectionEndpoints } from './collectionEndpoints'
import { gameAssetEndpoints } from './curation/gameAssetEndpoints'
import { generatedPictureEndpoints } from './curation/generatedPictureEndpoints'
import { linkEndpoints } from './curation/linkEndpoints'
import { outsidePictureEndpoints } from './curation/outsidePictureEndpoints'
import { ownPictureEndpoints } from './curation/ownPictureEndpoints'
import { emulatorEndpoints } from './emulatorEndpoints'
import { eventEndpoints } from './eventEndpoints'
import { fileDataEndpoints } from './fileDataEndpoints'
import { fileEndpoints } from './fileEndpoints'
import { folderEndpoints } from './folderEndpoints'
import { gameEndpoints } from './gameEndpoints'
import { musicEndpoints } from './music/musicEndpoints'
import { quizEndpoints } from './music/quizEndpoints'
import { raEventEndpoints } from './retroAchievements/raEventEndpoints'
import { raGameEndpoints } from './retroAchievements/raGameEndpoints'
import { saveEndpoints } from './saveEndpoints'
import { sessionEndpoints } from './session/sessionEndpoints'
import { signalingEndpoints } from './signaling/signalingEndpoints'
import { statisticsEndpoints } from './statisticsEndpoints'
import { systemEndpoints } from './systemEndpoints'
import { trackerMapEndpoints } from './trackerMaps/trackerMapEndpoints'
import { userGameEndpoints } from './userGameEndpoints'

/**
 * An imported list takes effect only once it is spread here. The entries are copied at load, so
 * adding to a source list afterwards would not reach this one. Order within a list and between
 * lists is kept. Patterns can overlap: a path such as /account/games/search also has the shape of
 * 'GET /account/games/{gameId}' from gameEndpoints, so look at how a request picks its endpoint
 * before moving lists around.
 */
export const endpoints: readonly Endpoint[] = [
  ...sessionEndpoints,
  ...appEndpoints,
  ...bannerEndpoints,
  ...systemEndpoints,
  ...emulatorEndpoints,
  ...folderEndpoints,
  ...fileEndpoints,
  ...gameEndpoints,
  ...userGameEndpoints,
  ...collectionEndpoints,
  ...saveEndpoints,
  ...fileDataEndpoints,
  ...cheatEndpoints,
  ...eventEndpoints,
  ...statisticsEndpoints,
  ...achievementEndpoints,
  ...profileEndpoints,
  ...musicEndpoints,
  ...quizEndpoints,
  ...challengeEndpoints,
  ...authorEndpoints,
  ...linkEndpoints,
  ...outsidePictureEndpoints,
  ...gameAssetEndpoints,
  ...ownPictureEndpoints,
  ...generatedPictureEndpoints,
  ...raGameEndpoints,
  ...raEventEndpoints,
  ...trackerMapEndpoints,
  ...signalingEndpoints,
]
