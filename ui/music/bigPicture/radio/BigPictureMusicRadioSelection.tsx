/*
 * Shows the radio stations as a page that is steered by gamepad and starts the selected one. The
 * stations from the store are put in order, then given cells, and both lists share one index,
 * which is also the selection. Input moves that index through the cells, an effect scrolls its
 * card into view, and another stores it in the screen's memory for the next visit. The grid only
 * draws the cards and reports clicks.
 */
import { useEffect, useMemo, useRef } from 'react'
import { BigPictureMessage } from '../../../bigPictureKit/BigPictureMessage'
import { scrollArea } from '../../../bigPictureKit/scrollArea'
import { isGridMove } from '../../../bigPictureKit/useGridNavigation'
import { useScreenInput } from '../../../bigPictureKit/useScreenInput'
import { useSelectedIndex } from '../../../bigPictureKit/useSelectedIndex'
import { scrollTopFor, useSmoothScroll } from '../../../bigPictureKit/useSmoothScroll'
import { useScreenMemory } from '../../../state/navigation/screenPlaces'
import { useRadioStations } from '../../radio/RadioStationsStore'
import { useRadioStationStart } from '../../radio/radioStationStart'
import { BigPictureRadioGrid } from './BigPictureRadioGrid'
import { bigPictureStations, stationCells } from './bigPictureStations'
import { RADIO_BENTO_COLUMNS, type RadioBentoDirection, radioBentoNeighbor } from './radioBento'

/** How many stations L1 and R1 skip. */
const PAGE = 3 * RADIO_BENTO_COLUMNS

/** Under this name the page keeps the station on which the player stood, also while he looks at the quizzes. */
const STATION_LEFT = 'station'

/** Every station, played with one button. */
export function BigPictureMusicRadioSelection() {
  const radio = useRadioStations()
  const { hasLoadedOnce, loadError } = radio
  // `grid` keeps the rest, the house station and the ids of players' playlists, and is handed on
  // to the grid unchanged.
  const { stations, ...grid } = useMemo(() => bigPictureStations(radio, 'page'), [radio])
  const cells = useMemo(() => stationCells(stations), [stations])
  const [startingId, start] = useRadioStationStart('[BigPictureMusicRadioSelection]')
  const memory = useScreenMemory()
  // The remembered index is the starting point, or the first station where nothing was kept.
  const [selectedIndex, select, selectedGet] = useSelectedIndex(
    stations.length,
    () => memory.get<number>(STATION_LEFT) ?? 0,
  )
  useEffect(() => memory.set(STATION_LEFT, selectedIndex), [memory, selectedIndex])
  // The check covers a confirm while the list is still empty, when index 0 has no station.
  const activate = (index: number) => {
    const station = stations[index]
    if (station) start(station)
  }
  // Paging is clamped to the list: with 5 stations, a step of 9 from index 2 ends at 4. The outer
  // `Math.max` keeps the index at 0 when the list is empty and its last index would be -1.
  // Returning false reports an action as not handled here.
  useScreenInput((action) => {
    const index = selectedGet()
    if (isGridMove(action)) {
      // "moveLeft" becomes "left", the form in which the grid's directions are written.
      const direction = action.slice('move'.length).toLowerCase() as RadioBentoDirection
      select(radioBentoNeighbor(cells, index, direction))
    } else if (action === 'tabPrev') select(Math.max(0, index - PAGE))
    else if (action === 'tabNext') select(Math.max(0, Math.min(stations.length - 1, index + PAGE)))
    else if (action === 'confirm') activate(index)
    else return false
    return true
  })

  const scrollerRef = useRef<HTMLDivElement>(null)
  const itemRefs = useRef<(HTMLElement | null)[]>([])
  const scrollTo = useSmoothScroll(scrollerRef)
  // Runs after the grid has filled `itemRefs`. While skeletons are shown there is no card, and
  // nothing scrolls.
  useEffect(() => {
    const [scroller, card] = [scrollerRef.current, itemRefs.current[selectedIndex]]
    if (scroller && card) scrollTo(scrollTopFor(scroller, card.offsetTop, card.offsetTop + card.offsetHeight))
  }, [selectedIndex, scrollTo])

  // The early returns come after all hooks, which React requires to run in the same order on every
  // render.
  if (loadError !== null)
    return <BigPictureMessage isFailure title="Could not load radio playlists. Try again later." text={loadError} />
  // An empty list says something only once loading is over; before that the grid below shows its
  // skeletons.
  if (hasLoadedOnce && stations.length === 0) return <BigPictureMessage title="No radio playlists available." />
  return (
    <div {...scrollArea} ref={scrollerRef} className="bp-radio-page">
      <BigPictureRadioGrid
        {...grid}
        cells={cells}
        playlists={stations}
        selectedIndex={selectedIndex}
        isFocused
        isLoading={!hasLoadedOnce}
        startingId={startingId}
        itemRefs={itemRefs}
        onActivate={(index) => {
          // The selection moves along with the click, so the highlight and the remembered place
          // match the station that was started.
          select(index)
          activate(index)
        }}
      />
    </div>
  )
}
