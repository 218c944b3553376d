/*
 * Builds the tabbed debug column around one emulator and one memory region. The region is held
 * above the tabs, so an address chosen in one tool is the address that the others read too. While
 * no emulator runs, the tools that need one are replaced by a notice, but the tabs themselves stay
 * in place. The dungeon tool also gets a decoder, looked up by the running game's id.
 */
import './debug.css'
import type { ComponentType } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { Tabs } from '../../kit/Tabs'
import { DynamicGameBezel } from '../../trackers/DynamicGameBezel'
import { phantasyStar1Decode } from '../../trackers/phantasyStar1/phantasyStar1State'
import { useRunningRaGame } from '../../webEmulator/achievements/useRunningRaGame'
import { useWebEmulator } from '../../webEmulator/session/WebEmulatorSession'
import { type DungeonDecoder, DungeonDumpTab } from './DungeonDumpTab'
import { MemoryScan } from './MemoryScan'
import { MemoryTab } from './MemoryTab'
import { RamTraceTab } from './RamTraceTab'
import { type ToolProps, useDumpRegion } from './useDumpRegion'

/** By the game's RetroAchievements id. */
const dungeonDecoders: Partial<Record<number, DungeonDecoder>> = { 9999: phantasyStar1Decode }

const NOT_READY = <p>Emulator not ready</p>
const NO_GAME = <p>Load a ROM with a known hash to show the game bezel.</p>

/** Debug tools beside the picture that read the running game's memory. */
export function DebugSidebar() {
  // A missing session and a session without an emulator both become null, so the code below has
  // one case to check.
  const emulator = useWebEmulator()?.emulator ?? null
  const dump = useDumpRegion(emulator)
  const { raGameId } = useRunningRaGame()
  const form = useForm()
  // Takes the component instead of a finished element, so the tool is created only once `emulator`
  // is known not to be null.
  const toolShow = (Tool: ComponentType<ToolProps>) => (emulator ? <Tool emulator={emulator} dump={dump} /> : NOT_READY)
  const tabs = [
    { key: 'memory', label: 'Memory', body: toolShow(MemoryTab) },
    { key: 'rammap', label: 'RAM Map', body: <p>No RA game data loaded</p> },
    { key: 'ramtrace', label: 'RAM trace', body: toolShow(RamTraceTab) },
    { key: 'memoryscan', label: 'Scan', body: toolShow(MemoryScan) },
    { key: 'gamebezel', label: 'Game', body: <DynamicGameBezel noFileHashFallback={NO_GAME} /> },
    {
      key: 'experiments',
      label: 'Experiments',
      body: emulator ? (
        <DungeonDumpTab emulator={emulator} dump={dump} decoder={dungeonDecoders[raGameId]} />
      ) : (
        NOT_READY
      ),
    },
  ]
  return (
    <FormProvider {...form}>
      <Tabs tabs={tabs} tabSize="compact" className="debug-sidebar" classNameBody="debug-body" />
    </FormProvider>
  )
}
