import type { ReactNode } from 'react'
import { SystemCodeType } from '../../../common/enumerations'
import type { GameCheat, Id } from '../../../common/records'
import { regionLabel } from '../../game/SearchResultHelpers'
import { AlertBox } from '../../kit/AlertBox'
import { Checkbox } from '../../kit/ComponentKit'
import { LoadFailure } from '../../kit/LoadFailure'
import { Modal } from '../../kit/Modal'
import { ModalPanel } from '../../kit/ModalPanel'
import { Tabs } from '../../kit/Tabs'
import { useGameDetails } from '../../state/gameDetails/GameDetailsStore'
import { cheatGroupLabels, cheatRowsByRegion } from './cheatRows'
import { selectedGroupsGet, useCheatSettings } from './useCheatSettings'
import './cheats.css'

interface CheatsDialogProps {
  isOpen: boolean
  onClose: () => void
  gameId?: Id | null
}

/** The cheats and patches of a game. Those of the PlayStation 2 are switched here, all others while playing. */
export function CheatsDialog({ isOpen, onClose, gameId }: CheatsDialogProps) {
  const { game } = useGameDetails()
  return (
    <Modal isOpen={isOpen} closeModal={onClose} fillWindow lockScroll>
      <ModalPanel
        label="Cheats + Patches"
        title={game?.title || 'Game'}
        meta={`${game?.systemCode || 'PS2'} | ${gameId || 'Unknown game'}`}
        onClose={onClose}
      >
        <CheatSettingsPanel gameIdOverride={gameId} />
      </ModalPanel>
    </Modal>
  )
}

interface CheatSettingsPanelProps {
  /** Else the game of the page. */
  gameIdOverride?: Id | null
}

function CheatSettingsPanel({ gameIdOverride }: CheatSettingsPanelProps) {
  const { game } = useGameDetails()
  const gameId = (gameIdOverride ?? game?.id)?.trim()
  const systemCode = game?.systemCode
  const isEditable = systemCode === SystemCodeType.PS2
  const settings = useCheatSettings(gameId && systemCode ? { gameId, systemCode } : null)

  const { value: cheats, isLoading, error, retry } = settings
  if (!systemCode) return <p className="cheats">Unknown system.</p>
  if (error !== undefined && !cheats)
    return <LoadFailure className="h-full" title="Failed loading cheat settings" text={error} onRetry={retry} />
  if (isLoading && !cheats) return <p className="cheats">Loading settings...</p>
  if (!cheats?.length)
    return (
      <p className="cheats">
        {isEditable ? 'No imported PS2 cheats or patches for this game yet.' : 'No imported cheats for this game yet.'}
      </p>
    )

  const sorted = [...cheats].sort((one, other) => (one.title ?? '').localeCompare(other.title ?? ''))
  const groups = cheatRowsByRegion(sorted)
  const sections = (rows: GameCheat[]) => <CheatKindSections rows={rows} settings={isEditable ? settings : null} />
  return (
    <div className="cheats">
      {!isEditable && (
        <AlertBox
          type="info"
          message="Cheats can be toggled on/off during gameplay using the in-game menu (SMS, SNES, and other Vantor emulator systems)."
        />
      )}
      {groups.length > 1 || groups[0]!.region !== 'UNKNOWN' ? (
        <Tabs
          tabSize="compact"
          tabs={groups.map(({ region, rows }) => ({
            key: region,
            label: regionLabel(region),
            body: <div key={region}>{sections(rows)}</div>,
          }))}
        />
      ) : (
        sections(groups[0]!.rows)
      )}
    </div>
  )
}

/** Null where the sets can only be read. */
type Settings = Pick<ReturnType<typeof useCheatSettings>, 'fileEnabledToggle' | 'groupEnabledToggle'> | null

const KINDS = [
  { title: 'Patches', emptyLabel: 'No patches', fallbackLabel: 'Patch', isOfKind: isPatch },
  {
    title: 'Cheats',
    emptyLabel: 'No cheats',
    fallbackLabel: 'Cheat',
    isOfKind: (cheat: GameCheat) => !isPatch(cheat),
  },
]

function isPatch({ kind }: GameCheat): boolean {
  return kind === 'PATCH'
}

const CheatKindSections = ({ rows, settings }: { rows: GameCheat[]; settings: Settings }) => (
  <div className="cheats-kinds">
    {KINDS.map(({ title, emptyLabel, fallbackLabel, isOfKind }) => {
      const cheats = rows.filter(isOfKind)
      return (
        <section key={title} className="kit-card cheats-section" aria-label={title}>
          <h3 className="cheats-title">{title}</h3>
          {cheats.length === 0 && <p className="text-hint">{emptyLabel}</p>}
          {cheats.map((cheat) => (
            <CheatSet key={cheat.id} cheat={cheat} fallbackLabel={fallbackLabel} settings={settings} />
          ))}
        </section>
      )
    })}
  </div>
)

interface CheatSetProps {
  cheat: GameCheat
  fallbackLabel: string
  settings: Settings
}

function CheatSet({ cheat, fallbackLabel, settings }: CheatSetProps): ReactNode {
  const labels = cheatGroupLabels(cheat, fallbackLabel)
  const selected = selectedGroupsGet(cheat)
  const hasGroups = Boolean(cheat.entries?.length)
  return labels.map((label, index) => {
    // Two groups may have the same name.
    const key = `${index}`
    if (!settings) return <p key={key}>{label}</p>
    return (
      <Checkbox
        key={key}
        variant="accent"
        label={label}
        checked={hasGroups ? selected.has(label) : cheat.userEnabled === true}
        onChange={(isOn) =>
          hasGroups ? settings.groupEnabledToggle(cheat, label, isOn) : settings.fileEnabledToggle(cheat, isOn)
        }
      />
    )
  })
}
