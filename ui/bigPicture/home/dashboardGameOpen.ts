import type { Id } from '../../../common/records'
import type { DashboardPlace } from '../../bigPictureKit/DashboardRow'
import { bigPictureGameHref, dashboardCardQuery } from '../../state/bigPicture/BigPictureRoutes'

/** Opens the page of a game, which leads back to the card that it was opened from. */
export function dashboardGameOpen(
  gameId: Id | null | undefined,
  systemCode: string | null | undefined,
  { section, sectionIndex, navigate }: Pick<DashboardPlace, 'section' | 'sectionIndex' | 'navigate'>,
): void {
  if (!gameId) return
  navigate(`${bigPictureGameHref({ id: gameId, code: systemCode ?? '' })}&${dashboardCardQuery(section, sectionIndex)}`)
}
