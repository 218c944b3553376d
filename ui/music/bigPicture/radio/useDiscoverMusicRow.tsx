/*
 * Turns the radio station store into one row of the TV dashboard, drawn as a single bento grid
 * instead of separate cards. The same cells serve the drawing and the steps between neighbours, so
 * the selection moves over the layout that is on screen. A press starts the station at the
 * selected index, and RadioRow keeps the selected item in view.
 */
import { useEffect, useMemo, useRef } from 'react'
import type { Id } from '../../../../common/records'
import type { DashboardRow } from '../../../bigPictureKit/DashboardRow'
import { useRadioStations } from '../../radio/RadioStationsStore'
import { useRadioStationStart } from '../../radio/radioStationStart'
import { BigPictureRadioGrid } from './BigPictureRadioGrid'
import { type BentoStations, bigPictureStations, stationCells } from './bigPictureStations'
import { type RadioBentoCell, radioBentoNeighbor } from './radioBento'

/** The dashboard's row of radio stations, which play at a press. */
export function useDiscoverMusicRow(): DashboardRow {
  const radio = useRadioStations()
  const [startingId, start] = useRadioStationStart('[BigPictureDashboard]')
  // The memo below does not depend on `start`, so `itemOpen` reads the newest one through this ref
  // when the press comes.
  const latestStart = useRef(start)
  latestStart.current = start
  return useMemo(() => {
    const { hasLoadedOnce, loadError } = radio
    const found = bigPictureStations(radio, 'row')
    const { stations } = found
    const cells = stationCells(stations, stations.length > 0)
    // Before the first load the row is shown even without stations, and an error then ends
    // `isLoading`. After it, an empty list hides the row.
    return {
      id: 'musicRadioStations',
      title: 'Discover Music',
      isShown: !hasLoadedOnce || stations.length > 0,
      isLoading: !hasLoadedOnce && loadError === null,
      error: loadError ?? undefined,
      cardWidth: 0,
      cardHeight: 0,
      itemCount: stations.length,
      loadingCount: 0,
      contextLabel: 'stations',
      renderCard: () => null,
      renderBody: (selectedIndex, isFocused) => (
        <RadioRow
          {...found}
          cells={cells}
          selectedIndex={selectedIndex}
          isFocused={isFocused}
          isLoading={!hasLoadedOnce}
          startingId={startingId}
        />
      ),
      neighbourGet: (index, direction) => radioBentoNeighbor(cells, index, direction),
      itemOpen: (index) => latestStart.current(stations[index]!),
    }
  }, [radio, startingId])
}

interface RadioRowProps extends BentoStations {
  cells: RadioBentoCell[]
  selectedIndex: number
  isFocused: boolean
  isLoading: boolean
  startingId: Id | null
}

function RadioRow({ stations, cells, selectedIndex, isFocused, ...grid }: RadioRowProps) {
  const itemRefs = useRef<(HTMLElement | null)[]>([])
  // Scrolls only while the row has the focus, and passes over an index whose element is not
  // mounted.
  useEffect(() => {
    if (isFocused) itemRefs.current[selectedIndex]?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }, [isFocused, selectedIndex])
  return (
    <div className="px-12 py-3.5">
      <BigPictureRadioGrid
        {...grid}
        cells={cells}
        playlists={stations}
        selectedIndex={selectedIndex}
        isFocused={isFocused}
        itemRefs={itemRefs}
        viewAllIndex={stations.length}
        viewAllCountLabel={String(stations.length)}
      />
    </div>
  )
}
