/*
 * Shows a parsed settings file as tabs of form fields and sends each edit out as text. The edited
 * values are not kept here: a change leaves through `onParsedValueChange` with its section and
 * key, and a field shows it once the parent passes a new record. Tabs are worked out again on each
 * render, so the only state is the chosen tab.
 */
import { memo, useId, useState } from 'react'
import type { ConfigRecord } from '../../../common/channel/fileSystem'
import { InputTextConfig } from '../../kit/ComponentKit'
import { Tabs } from '../../kit/Tabs'
import { configTabsOf, configValueText } from './configRecord'

interface ConfigParsedViewProps {
  parsedContent: ConfigRecord | null
  configBasename: string
  onParsedValueChange: (section: string, key: string, value: string) => void
  readOnly?: boolean
}

/** A settings file with one field for each key. */
export function ConfigParsedView({ parsedContent, configBasename, ...rows }: ConfigParsedViewProps) {
  const [tabChosen, setTabChosen] = useState<string>()
  if (!parsedContent)
    return <p className="text-steel text-sm">Unable to parse config file. Switch to raw view to edit.</p>
  const tabs = configTabsOf(parsedContent, configBasename)
  // The chosen key can be missing, before the first click or when the record no longer has that
  // tab; the first tab then stands in.
  const tab = tabs.find(({ key }) => key === tabChosen) ?? tabs[0]
  // Reached when no tab has a plain value: `{ a: {} }` has one section without rows, so its tab is
  // filtered out.
  if (!tab) return <p className="text-steel text-sm">No sections to display.</p>
  return (
    <div className="flex flex-col gap-4">
      <Tabs tabsStripOnly tabSize="compact" tabs={tabs} activeTab={tab.key} onTabChange={setTabChosen} />
      <div key={tab.key} className="grid grid-cols-[repeat(auto-fit,minmax(max(240px,30%),1fr))] gap-x-5 gap-y-4">
        {tab.rows.map(({ key, value }) => (
          <ConfigField key={key} name={key} text={configValueText(value)} section={tab.section} {...rows} />
        ))}
      </div>
    </div>
  )
}

const LABEL = 'font-mono font-medium! normal-case! tracking-normal! text-2xs!'

/**
 * `memo` compares props shallowly, so `onParsedValueChange` has to stay the same function between
 * renders.
 */
type ConfigFieldProps = { name: string; text: string; section: string } & Pick<
  ConfigParsedViewProps,
  'onParsedValueChange' | 'readOnly'
>

/** A file can have hundreds of fields. `memo` renders only the changed one again. */
const ConfigField = memo(({ name, text, section, onParsedValueChange, readOnly }: ConfigFieldProps) => {
  const id = useId()
  // Case and outer spaces are ignored: `TRUE` gives a ticked checkbox, and a click sends `false`.
  // Values such as `1` stay text fields.
  const word = text.trim().toLowerCase()
  if (word !== 'true' && word !== 'false')
    return (
      <InputTextConfig
        label={name}
        classNameLabel={LABEL}
        value={text}
        autoComplete="off"
        spellCheck={false}
        disabled={readOnly}
        onChange={(event) => onParsedValueChange(section, name, event.target.value)}
      />
    )
  const isOn = word === 'true'
  return (
    <div className="kit-field" data-disabled={readOnly || undefined}>
      <div className="kit-field-label-row">
        <label htmlFor={id} title={name} className={`kit-field-label ${LABEL}`}>
          {name}
        </label>
      </div>
      <span className="emulator-config-check">
        <input
          id={id}
          type="checkbox"
          checked={isOn}
          disabled={readOnly}
          onChange={() => onParsedValueChange(section, name, String(!isOn))}
        />
        {isOn ? 'Enabled' : 'Disabled'}
      </span>
    </div>
  )
})
