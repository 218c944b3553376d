import { useNavigate, useSearchParams } from 'react-router'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { TabSwitch } from '../../bigPictureKit/TabSwitch'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { BIG_PICTURE_MUSIC_QUIZ_ROUTE, BIG_PICTURE_MUSIC_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { type MusicTab, parseMusicTab } from '../page/musicTabs'
import { useRadioStations } from '../radio/RadioStationsStore'
import { BigPictureQuizHub } from './quiz/BigPictureQuizHub'
import { BigPictureMusicRadioSelection } from './radio/BigPictureMusicRadioSelection'
import { bigPictureStations } from './radio/bigPictureStations'

const tabs: { id: MusicTab; label: string }[] = [
  { id: 'radio', label: 'Radio' },
  { id: 'quiz', label: 'Quizzes' },
]

/** Radio and quizzes on the television. */
export function BigPictureMusicPage() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()
  const tab = parseMusicTab(query.get('tab'))
  const tabOpen = (next: MusicTab) =>
    navigate(next === 'quiz' ? BIG_PICTURE_MUSIC_QUIZ_ROUTE : BIG_PICTURE_MUSIC_ROUTE, { replace: true })
  useScreenInput((action) => {
    if (action === 'pagePrev' || action === 'pageNext') {
      tabOpen(tab === 'quiz' ? 'radio' : 'quiz')
      return true
    }
    return handleSubPageInput(action)
  })
  return (
    <>
      <BigPicturePageHeader
        title="Discover"
        titleAccent="Music"
        trailing={
          <TabSwitch
            label="Music"
            tabs={tabs.map(({ id, label }) => ({
              id,
              label: (
                <>
                  {label} {id === 'radio' && tab === 'radio' && <StationCount />}
                </>
              ),
            }))}
            selectedIndex={tabs.findIndex(({ id }) => id === tab)}
            onSelect={(index) => tabOpen(tabs[index]!.id)}
          />
        }
      />
      {tab === 'quiz' ? <BigPictureQuizHub embedInMusicTab deferBackNavigation /> : <BigPictureMusicRadioSelection />}
      <ControllerHintBar hideSortFilter l1R1Label="Page" l2R2Label="Radio/Quiz" />
    </>
  )
}

function StationCount() {
  const { length } = bigPictureStations(useRadioStations(), 'page').stations
  return length > 0 && <b>{length}</b>
}
