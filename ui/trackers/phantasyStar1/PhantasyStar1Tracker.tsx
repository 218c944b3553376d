/*
 * Draws a card for each party member who is present, and under them the dungeon floor or the
 * planet map. State comes from polling the game through one follower, or from a prepared scene in
 * bezel test mode. The follower's `run` is part of each card's key, so a loaded save state mounts
 * new cards that keep nothing from before.
 */
import './phantasyStar1.css'
import { useState } from 'react'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import { TrackerPanel } from '../kit/TrackerPanel'
import type { TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import { PhantasyStar1DungeonMap } from './PhantasyStar1DungeonMap'
import { PhantasyStar1MemberCard } from './PhantasyStar1MemberCard'
import { PhantasyStar1PlanetMap } from './PhantasyStar1PlanetMap'
import { type FollowedState, gameFollowerCreate } from './phantasyStar1Follower'
import { phantasyStar1PreviewState } from './phantasyStar1Preview'
import { phantasyStar1IsDungeonMode } from './phantasyStar1Rewards'
import { isMemberPresent, isPhantasyStar1StateValid, PHANTASY_STAR1_CHARACTERS } from './phantasyStar1State'
import { phantasyStar1SplitHeading } from './phantasyStar1Tiles'

/** Follows Phantasy Star: the party, and below it the floor of a dungeon or the planets. */
export function PhantasyStar1Tracker(props: TrackerViewProps) {
  const preview = props.bezelTestMode
    ? phantasyStar1PreviewState(props.bezelExtensions?.phantasyStar1?.previewPreset)
    : null
  // React calls `gameFollowerCreate` once and keeps the function it returns. A follower made anew
  // on each render would forget the planet, the last dungeon tile and the run.
  const [gameFollow] = useState(gameFollowerCreate)
  const { state } = useTrackerView<FollowedState>({
    props,
    decoder: gameFollow,
    isPlausible: isPhantasyStar1StateValid,
    preview: () => ({ ...preview!.state, planet: preview!.planet, run: 0 }),
  })
  if (!state) return <BezelFallbackPanel {...props} />
  // A preview without a planet is a dungeon scene. In a live game a null planet only means that it
  // cannot be told, so the game mode decides there.
  const isInDungeon = preview ? preview.planet === null : phantasyStar1IsDungeonMode(state.gameMode)
  return (
    <TrackerPanel marker="ps1-bezel">
      {PHANTASY_STAR1_CHARACTERS.filter(({ key }) => isMemberPresent(state[key])).map(({ key, name }) => (
        <PhantasyStar1MemberCard
          key={`${key} ${state.run}`}
          character={key}
          name={name}
          member={state[key]}
          gameMode={state.gameMode}
          nextXp={preview?.nextXpByCharacter[key]}
        />
      ))}
      {isInDungeon ? (
        <PhantasyStar1DungeonMap state={state} preview={preview} />
      ) : (
        <PhantasyStar1PlanetMap
          planetId={state.planet}
          mapGroup={state.mapGroup}
          heading={preview ? phantasyStar1SplitHeading(preview.floorLabel) : undefined}
        />
      )}
    </TrackerPanel>
  )
}
