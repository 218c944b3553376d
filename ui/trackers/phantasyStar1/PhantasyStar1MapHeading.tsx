/*
 * Shows a map's title in bold, with the floor beside it.
 */
import type { MapHeading } from './phantasyStar1Planets'

export const PhantasyStar1MapHeading = ({ heading: { title, floor } }: { heading: MapHeading }) => (
  <h3 className="phantasy-heading">
    <b>{title}</b> {floor}
  </h3>
)
