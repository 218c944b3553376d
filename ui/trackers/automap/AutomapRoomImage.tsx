import type { CSSProperties } from 'react'
import { type AutomapRoom, automapRoomLabel } from './automapRooms'

interface AutomapRoomImageProps {
  room: AutomapRoom
  isCurrent: boolean
  /** Its place on the map. */
  style: CSSProperties
}

export const AutomapRoomImage = ({ room, isCurrent, style }: AutomapRoomImageProps) => (
  <img
    src={room.imageUrl}
    alt=""
    title={`${automapRoomLabel(room.roomId)} (${room.col}, ${room.row})`}
    draggable={false}
    data-current={isCurrent || undefined}
    style={style}
  />
)
