import type { RouteObject } from 'react-router'
import { BigPictureLayout } from './frame/BigPictureLayout'
import { BigPictureGamePage } from './game/BigPictureGamePage'
import { BigPictureHomePage } from './home/BigPictureHomePage'

/** The screens of the TV mode. Menu, dashboard and hints offer a page as soon as it stands here. */
export const bigPictureRoute: RouteObject = {
  path: '/bigPicture',
  element: <BigPictureLayout />,
  children: [
    { index: true, element: <BigPictureHomePage /> },
    { path: 'game', element: <BigPictureGamePage /> },
  ],
}
