import type { RouteObject } from 'react-router'
import { PlaylistKind } from '../../common/enumerations'
import { BigPicturePlayJamPage } from '../achievements/bigPicture/BigPicturePlayJamPage'
import { BigPictureChallengesPage } from '../challenges/bigPicture/BigPictureChallengesPage'
import { BigPictureMusicPage } from '../music/bigPicture/BigPictureMusicPage'
import { BigPictureQuizPage } from '../music/bigPicture/quiz/BigPictureQuizHub'
import { QuizPlayScreen } from '../music/bigPicture/quiz/QuizPlayScreen'
import { BigPictureRewardsPage } from '../rewards/campaigns/BigPictureRewardsPage'
import { BigPictureCollectionPage } from './collection/BigPictureCollectionPage'
import { BigPictureLayout } from './frame/BigPictureLayout'
import { BigPictureGamePage } from './game/BigPictureGamePage'
import { BigPictureHomePage } from './home/BigPictureHomePage'
import { BigPictureDiscoverCollectionsPage } from './lists/BigPictureDiscoverCollectionsPage'
import { BigPicturePopularGamesPage } from './lists/BigPicturePopularGamesPage'
import { BigPictureRecentlyPlayedPage } from './lists/BigPictureRecentlyPlayedPage'
import { BigPictureSearchPage } from './lists/BigPictureSearchPage'
import { BigPictureUserCollectionPage } from './lists/BigPictureUserCollectionPage'

/** The screens of the TV mode. */
export const bigPictureRoute: RouteObject = {
  path: '/bigPicture',
  element: <BigPictureLayout />,
  children: [
    { index: true, element: <BigPictureHomePage /> },
    { path: 'game', element: <BigPictureGamePage /> },
    { path: 'recently-played', element: <BigPictureRecentlyPlayedPage /> },
    { path: 'popular-games', element: <BigPicturePopularGamesPage /> },
    { path: 'collections', element: <BigPictureCollectionPage /> },
    { path: 'discover-collections', element: <BigPictureDiscoverCollectionsPage /> },
    { path: 'search', element: <BigPictureSearchPage /> },
    { path: 'favorites', element: <BigPictureUserCollectionPage kind={PlaylistKind.FAVORITES} /> },
    { path: 'music', element: <BigPictureMusicPage /> },
    { path: 'quizes', element: <BigPictureQuizPage /> },
    { path: 'challenges', element: <BigPictureChallengesPage /> },
    { path: 'rewards', element: <BigPictureRewardsPage /> },
    { path: 'playjam', element: <BigPicturePlayJamPage /> },
    { path: 'quizes/:quizId', element: <QuizPlayScreen /> },
    { path: 'discovery', element: <BigPictureUserCollectionPage kind={PlaylistKind.DISCOVERY} /> },
  ],
}
