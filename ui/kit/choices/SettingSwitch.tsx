/*
 * Keeps the switch's state itself, so that it moves at once, and then reports the new value to the
 * owner.
 */
import { Switch } from '@headlessui/react'
import { useEffect, useState } from 'react'

interface SettingSwitchProps {
  defaultChecked: boolean
  onUpdate: (isChecked: boolean) => void
}

/** A setting that takes effect at once. */
export function SettingSwitch({ defaultChecked, onUpdate }: SettingSwitchProps) {
  const [isChecked, setIsChecked] = useState(defaultChecked)
  // A new `defaultChecked` replaces what the switch shows. While it stays the same, the player's
  // own choice stands.
  useEffect(() => setIsChecked(defaultChecked), [defaultChecked])

  return (
    <Switch
      checked={isChecked}
      className="kit-switch"
      onChange={(isOn) => {
        setIsChecked(isOn)
        onUpdate(isOn)
      }}
    >
      <span className="sr-only">Use setting</span>
      <span aria-hidden className="kit-switch-track" />
      <span aria-hidden className="kit-switch-knob" />
    </Switch>
  )
}
