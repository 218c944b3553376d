/*
 * Turns two separate loads, the active events and the jam games, into sections of cards that one
 * selection steers. Either load may arrive, fail or be empty without the other, and sections
 * without cards are dropped before anything is drawn. The same section objects serve drawing and
 * input: their counts and column numbers drive the movement, renderCard draws a card, and cardOpen
 * starts what the card stands for. Input that the grid does not use goes on to the sub page
 * handler.
 */
import '../events/events.css'
import { type ReactNode, useRef } from 'react'
import { countText } from '../../../common/countText'
import { BigPictureMessage } from '../../bigPictureKit/BigPictureMessage'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BP_CARD_GAP } from '../../bigPictureKit/gridMetrics'
import { BigPictureSectionTitle } from '../../bigPictureKit/headings'
import { type HubSectionSize, type HubSelection, hubIndexGet, hubMove } from '../../bigPictureKit/hubMove'
import { scrollArea } from '../../bigPictureKit/scrollArea'
import { useBigPictureGameLauncher } from '../../bigPictureKit/useBigPictureGameLauncher'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { useSelectionFollow } from '../../bigPictureKit/useSelectionFollow'
import { Spinner } from '../../kit/Spinner'
import { useElementSize } from '../../kit/useElementSize'
import { eventsEarliestExpiry } from '../../state/achievements/eventGroups'
import { playJamLoader } from '../../state/achievements/raEvents'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'
import { BIG_PICTURE_PLAYJAM_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { useLoaded } from '../../state/loader/useLoaded'
import { ExpiryCountdown } from '../events/ExpiryCountdown'
import {
  EVENT_ACHIEVEMENT_CARD_WIDTH,
  EventAchievementCard,
  PLAYJAM_CARD_WIDTH,
  PlayJamGameCard,
} from '../events/eventCards'
import { type EventSectionId, eventSections, PLAYJAM_SECTION_TITLE } from '../events/eventSections'
import { HappeningNowHeader } from './HappeningNowHeader'

/**
 * Extends the id, count and columns that hubMove works with by what the view draws and what a
 * confirm opens.
 */
interface HubSection extends HubSectionSize {
  title: string
  meta: string
  trailing?: ReactNode
  cardWidth: number
  renderCard: (index: number, isHighlighted: boolean) => ReactNode
  cardOpen: (index: number) => void
}

/** Left and right of the cards. */
const INSET = 32
/**
 * With satisfies, a section id that no longer exists fails to compile, while the constant keeps
 * its literal type.
 */
const FIRST_SECTION = 'daily' satisfies EventSectionId
/**
 * Goes along with both kinds of launch and names the route of this page as the one to return to.
 */
const RETURN = { returnHref: BIG_PICTURE_PLAYJAM_ROUTE }

/** On the television: what can be earned today and this week, and the games that everybody plays. */
export function BigPicturePlayJamPage() {
  const hub = useLoaded(playJamLoader)
  const events = useActiveEvents()
  const { launchAchievementGame, launchPlayJamGame } = useBigPictureGameLauncher()
  const { handleSubPageInput } = useBigPictureSubPage()
  const bodyRef = useRef<HTMLDivElement>(null)
  // Until the body is measured this is 0 - 64 = -64, which columnsOf raises to one column.
  const width = (useElementSize(bodyRef)?.width ?? 0) - 2 * INSET
  // A row of n cards has n - 1 gaps, so one gap is added to the width before dividing. With cards
  // of 200, a gap of 20 and a width of 640, 660 / 220 gives 3 columns, where 640 / 220 would give
  // 2.
  const columnsOf = (cardWidth: number) => Math.max(1, Math.floor((width + BP_CARD_GAP) / (cardWidth + BP_CARD_GAP)))

  // A source without a value counts as an empty list, so its sections have a count of 0 and are
  // filtered out below.
  const games = hub.value?.games ?? []
  const groups = events.value?.groups ?? []
  const eventSection = (id: EventSectionId): HubSection => {
    const { title, scopeLabel, itemsGet } = eventSections[id]
    const items = itemsGet(groups)
    const unlockedCount = items.filter(({ achievement }) => achievement.unlocked).length
    return {
      id,
      title,
      count: items.length,
      cardWidth: EVENT_ACHIEVEMENT_CARD_WIDTH,
      columns: columnsOf(EVENT_ACHIEVEMENT_CARD_WIDTH),
      meta: `${countText(items.length, 'achievement')} · ${unlockedCount} unlocked`,
      trailing: scopeLabel && <ExpiryCountdown expiresAtMs={eventsEarliestExpiry(items)} scopeLabel={scopeLabel} />,
      // The index must be below count, which is the length of the same items. HubSectionView keeps
      // to that by counting from 0 to count - 1.
      renderCard: (index, isHighlighted) => (
        <EventAchievementCard
          achievement={items[index]!.achievement}
          isSelected={isHighlighted}
          isFocused={isHighlighted}
        />
      ),
      cardOpen: (index) => void launchAchievementGame(items[index]!.achievement, RETURN),
    }
  }
  const playJam: HubSection = {
    id: 'playJam',
    title: PLAYJAM_SECTION_TITLE,
    count: games.length,
    cardWidth: PLAYJAM_CARD_WIDTH,
    columns: columnsOf(PLAYJAM_CARD_WIDTH),
    meta: `${countText(games.length, 'game')} · ${games.filter(({ inLibrary }) => inLibrary).length} in library`,
    renderCard: (index, isHighlighted) => (
      <PlayJamGameCard game={games[index]!} isSelected={isHighlighted} isFocused={isHighlighted} />
    ),
    cardOpen: (index) => void launchPlayJamGame(games[index]!, RETURN),
  }
  // The order here is the order on screen and also the one that hubMove gets. Empty sections have
  // to go first, as the focus would otherwise rest on a place without a card.
  const sections = [eventSection('daily'), eventSection('weekly'), eventSection('other'), playJam].filter(
    ({ count }) => count > 0,
  )

  // The input handler asks selectedGet at the moment of the action, while drawing uses the value
  // of this render.
  const [selected, select, selectedGet] = useLiveState<HubSelection>({ sectionId: FIRST_SECTION, indexes: {} })
  /** The focus moves on when its section has gone. */
  const selectionOf = (held: HubSelection): HubSelection =>
    sections.some(({ id }) => id === held.sectionId) || !sections[0] ? held : { ...held, sectionId: sections[0].id }
  // The correction is worked out in each render and not written back. If 'weekly' is the first
  // section with cards, the initial 'daily' is read as 'weekly'; should 'daily' appear before the
  // player moves, the focus goes there. With no sections at all the held value stays as it is.
  const selection = selectionOf(selected)
  const sectionAt = ({ sectionId }: HubSelection) => sections.find(({ id }) => id === sectionId)
  const section = sectionAt(selection)
  const selectedIndex = section ? hubIndexGet(section, selection) : 0
  // Movement is tried first, then confirm, then the sub page handler, whose result is passed on. A
  // confirm without a section opens nothing but still returns true.
  useScreenInput((action) => {
    const held = selectionOf(selectedGet())
    const moved = hubMove(sections, held, action)
    if (moved) select(moved)
    else if (action === 'confirm') {
      // Looked up from the held selection and not taken from the render, so that the opened card
      // matches the selection just read.
      const section = sectionAt(held)
      section?.cardOpen(hubIndexGet(section, held))
    } else return handleSubPageInput(action)
    return true
  })
  // With no sections both sides of the last comparison are undefined, so isFirstSection is true
  // and columns falls back to 1.
  useSelectionFollow(bodyRef, {
    sectionId: selection.sectionId,
    index: selectedIndex,
    columns: section?.columns ?? 1,
    isFirstSection: section === sections[0],
  })

  // A load counts here while its source has no value, so a refresh behind shown cards brings no
  // spinner.
  const isLoading = (!hub.value && hub.isLoading) || (!events.value && events.isLoading)
  // The error of the jam games wins if both loads failed. With sections on screen it becomes a
  // banner above them, without any it fills the page.
  const failure = (!hub.value && hub.error) || (!events.value && events.error) || undefined
  return (
    <>
      <HappeningNowHeader />
      {failure && sections.length > 0 && (
        <p role="alert" className="bp-banner">
          {failure}
        </p>
      )}
      <div {...scrollArea} ref={bodyRef} className="hub-body">
        {sections.length === 0 && isLoading && <Spinner isLate size={48} className="h-full" />}
        {sections.length === 0 && !isLoading && failure && (
          <BigPictureMessage isFailure title="The events could not be loaded" text={failure} />
        )}
        {sections.map((section) => (
          <HubSectionView
            key={section.id}
            section={section}
            selectedIndex={section.id === selection.sectionId ? selectedIndex : -1}
          />
        ))}
      </div>
      <ControllerHintBar hideSortFilter l2R2Label="Switch system" />
    </>
  )
}

interface HubSectionViewProps {
  section: HubSection
  /** -1 while another section has the focus. */
  selectedIndex: number
}

function HubSectionView({ section, selectedIndex }: HubSectionViewProps) {
  const { id, title, meta, trailing, count, columns, cardWidth, renderCard } = section
  // Gap, inset and card width are the ones that columnsOf reckons with, so the grid has the
  // columns that hubMove assumes. If one side changed alone, a move up or down could land on the
  // wrong card.
  const style = {
    gap: BP_CARD_GAP,
    gridTemplateColumns: `repeat(${columns}, ${cardWidth}px)`,
    paddingInline: INSET,
  }
  const indexes = Array.from({ length: count }, (_, index) => index)
  return (
    <section data-section={id}>
      <BigPictureSectionTitle title={title} meta={meta} trailing={trailing} />
      <div className="mt-1 grid" style={style}>
        {indexes.map((index) => (
          <div key={index}>{renderCard(index, index === selectedIndex)}</div>
        ))}
      </div>
    </section>
  )
}
