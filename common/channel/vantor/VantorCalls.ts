import type { VantorAchievementsCalls } from './achievements'
import type { VantorCatalogueCalls } from './catalogue'
import type { VantorCurationCalls } from './curation'
import type { VantorLibraryCalls } from './library'
import type { VantorMusicCalls } from './music'

// The online service, as far as the page may ask it.
export interface VantorCalls
  extends VantorCatalogueCalls,
    VantorMusicCalls,
    VantorCurationCalls,
    VantorLibraryCalls,
    VantorAchievementsCalls {}
