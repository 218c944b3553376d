/*
 * Shows the cheat files of the running game and lets the player apply a file and switch its cheats
 * on and off. The session from `usePlayerSession` holds the files, the applied file and the state
 * of each cheat; the panel itself keeps only what is focused and what is being worked on. Focus
 * drives the display: focusing a file row shows that file's cheats on the right, and pressing it
 * applies the file. When cheats are barred or there are no files, a plain message takes the place
 * of the lists.
 */
import { useRef, useState } from 'react'
import { countText } from '../../../common/countText'
import { focusPress } from '../../input/focusSteering'
import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'
import { Spinner } from '../../kit/Spinner'
import { useBusyAction } from '../../state/loader/useBusyAction'
import type { OptionPanelProps } from './OptionPanelProps'
import { PlayerPanel } from './PlayerPanel'
import { BackHint, CloseHint, PageHint, SelectHint } from './panelHints'
import { itemFocus, itemStep, itemsPerPage } from './panelItems'
import { usePanelInput } from './usePanelInput'
import { usePlayerSession } from './usePlayerSession'

type ListName = 'files' | 'entries'

export function CheatsPanel({ onClose }: Pick<OptionPanelProps, 'onClose'>) {
  const { cheatFiles, cheatsUnavailableInHardcore } = usePlayerSession()
  // `CheatLists` relies on this check, since it takes the first file without testing that there is
  // one.
  if (cheatsUnavailableInHardcore || cheatFiles.length === 0) return <NoCheatsPanel onClose={onClose} />
  return <CheatLists onClose={onClose} />
}

function NoCheatsPanel({ onClose }: Pick<OptionPanelProps, 'onClose'>) {
  const { cheatsUnavailableInHardcore } = usePlayerSession()
  usePanelInput({ statesOpen: onClose, audioPlayerToggle: onClose })
  return (
    <PlayerPanel
      title={cheatsUnavailableInHardcore ? 'Cheats unavailable' : 'No cheat files available'}
      text={
        cheatsUnavailableInHardcore &&
        'Cheats and patches cannot be used while RetroAchievements Hardcore Mode is enabled. Disable Hardcore for the ' +
          'FBNeo core and relaunch the game to use them.'
      }
      onClose={onClose}
      hints={<BackHint onClick={onClose} />}
    />
  )
}

/** Cheat files on the left, and the cheats of the focused file on the right. */
function CheatLists({ onClose }: Pick<OptionPanelProps, 'onClose'>) {
  const { cheatFiles, selectedCheatFileId, cheatFileSelect, cheatEntryToggle } = usePlayerSession()
  // The file being looked at, which starts as the applied one and then follows the focus. It can
  // differ from `selectedCheatFileId` until the player presses a row.
  const [fileId, setFileId] = useState(selectedCheatFileId)
  const [active, setActive] = useState<ListName>('files')
  const [isBusy, run] = useBusyAction()
  const [pressed, setPressed] = useState<string>()
  // `pressed` is not cleared when the work ends, so it counts only while `isBusy` holds. The key
  // decides which row shows the spinner.
  const busy = isBusy ? pressed : undefined
  // Falls back to the first file when none is applied yet, or when the id is no longer in the
  // list.
  const file = cheatFiles.find(({ id }) => id === fileId) ?? cheatFiles[0]!

  // The panel is as high as the longest file needs, so that its height does not change while the player moves through
  // the files.
  const rowsMost = Math.max(cheatFiles.length, ...cheatFiles.map(({ entries }) => entries.length))

  const lists = { files: useRef<HTMLDivElement>(null), entries: useRef<HTMLDivElement>(null) }
  /** The last focused row of each list. */
  const places = useRef<Record<ListName, Element | null>>({ files: null, entries: null })
  // Moves the focus into a list, back to the row the player left. The list of cheats is rebuilt
  // for another file, so its remembered row is then no longer inside and the first row is taken.
  // `active` is not set here: the list's `onFocus` does that, which also covers focus that arrives
  // by mouse or Tab.
  const listOpen = (name: ListName) => {
    const place = places.current[name]
    const list = lists[name].current
    itemFocus(list?.contains(place) ? (place as HTMLElement) : list?.querySelector<HTMLElement>('[data-item]'))
  }
  const step = (count: number) => itemStep(lists[active].current, count)
  // Converts a page into a number of rows of the active list; the sign gives the direction.
  const pageStep = (sign: 1 | -1) => step(sign * itemsPerPage(lists[active].current))
  usePanelInput({
    statesOpen: onClose,
    audioPlayerToggle: onClose,
    pageNext: () => listOpen('entries'),
    moveRight: () => listOpen('entries'),
    pagePrev: () => listOpen('files'),
    moveLeft: () => listOpen('files'),
    moveUp: () => step(-1),
    moveDown: () => step(1),
    tabPrev: () => pageStep(-1),
    tabNext: () => pageStep(1),
    confirm: focusPress,
  })

  // Runs a session action through `useBusyAction` and notes which row it belongs to. The key is
  // set inside the callback, so it changes only when `run` really calls it.
  const work = (key: string, action: () => Promise<boolean>) =>
    run(() => {
      setPressed(key)
      return action()
    })
  const fileApply = async (id: string) => {
    await work(`file:${id}`, () => cheatFileSelect(id))
    // Applying takes time, and the player may have moved on meanwhile. The focus goes over to the
    // cheats only if it is still among the files.
    if (lists.files.current?.contains(document.activeElement)) listOpen('entries')
  }

  return (
    <PlayerPanel
      title="Cheats"
      text="Choose a cheat file, then toggle the entries you want active."
      size="wide"
      onClose={onClose}
      hints={
        <>
          <ActionHint buttons={[GamepadButton.L2, GamepadButton.R2]} keyboardLabel="[ / ]" label="Switch panel" />
          <PageHint />
          <SelectHint label={active === 'files' ? 'Apply File' : 'Toggle Cheat'} />
          <CloseHint onClick={onClose} />
        </>
      }
    >
      <div className="player-cheats" style={{ '--rows': rowsMost } as React.CSSProperties}>
        <div
          ref={lists.files}
          role="toolbar"
          aria-label="Cheat files"
          className="player-rows"
          onFocus={({ target }) => {
            // Focus events bubble in React, so this one handler on the list hears of its rows, and
            // `target` is the row itself.
            places.current.files = target
            setActive('files')
          }}
        >
          {cheatFiles.map(({ id, title, entries }) => (
            <button
              key={id}
              type="button"
              data-item
              data-start={id === file.id || undefined}
              data-current={id === file.id || undefined}
              data-applied={id === selectedCheatFileId || undefined}
              className="player-row"
              onFocus={() => setFileId(id)}
              onClick={() => fileApply(id)}
            >
              <span className="min-w-0 flex-1">
                <span className="player-row-title">{title}</span>
                <span className="player-row-note">{countText(entries.length, 'cheat')}</span>
              </span>
              {busy === `file:${id}` && <Spinner size={18} />}
            </button>
          ))}
        </div>
        <div
          key={file.id}
          ref={lists.entries}
          role="toolbar"
          aria-label={file.title}
          className="player-rows"
          onFocus={({ target }) => {
            places.current.entries = target
            setActive('entries')
          }}
        >
          {file.entries.map(({ index, description, enabled }) => {
            // The file's id is part of the key because an index is only looked up within its file;
            // the prefix keeps these keys apart from those of file rows.
            const key = `entry:${file.id}:${index}`
            return (
              <button
                key={index}
                type="button"
                data-item
                aria-pressed={enabled}
                className="player-row"
                onClick={() => work(key, () => cheatEntryToggle(file.id, index))}
              >
                <span className="player-row-title min-w-0 flex-1">{description}</span>
                {busy === key && <Spinner size={16} />}
                <span className="player-badge" data-on={enabled || undefined}>
                  {enabled ? 'ON' : 'OFF'}
                </span>
              </button>
            )
          })}
        </div>
      </div>
    </PlayerPanel>
  )
}
