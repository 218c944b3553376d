/*
 * Keeps the typed name and a busy flag, and hands the name to the collections store together with
 * the game. The field's keys and the two buttons share submit and cancel, and onEnd is called only
 * when a collection has come back or the player cancels.
 */
import { Loader2 } from 'lucide-react'
import { useState } from 'react'
import type { Game, Id } from '../../../common/records'
import { PickerInput } from './CollectionPickerControls'
import { useUserCollectionsStore } from './UserCollectionsStore'

interface CollectionCreateFormProps {
  gameId: Id
  game?: Game
  /** There is a new collection, or the player has changed his mind. */
  onEnd: () => void
}

/** Makes a collection with the game in it. After a failure it stays, with the name that was typed. */
export function CollectionCreateForm({ gameId, game, onEnd }: CollectionCreateFormProps) {
  const [name, setName] = useState('')
  const [isBusy, setIsBusy] = useState(false)

  const submit = async () => {
    // Enter in the field gets here without passing the button, so the button's disabled state
    // alone would not stop a second request or a blank name.
    if (isBusy || !name.trim()) return
    setIsBusy(true)
    const collection = await useUserCollectionsStore.getState().createUserCollection(name, gameId, game)
    // Cleared after a failure too, so that the player can try again with the same name.
    setIsBusy(false)
    if (collection) onEnd()
  }
  const cancel = () => {
    // Escape also works while the button is disabled; ignoring it keeps the form until the result
    // is known.
    if (!isBusy) onEnd()
  }

  return (
    <div className="flex flex-col gap-2 p-1">
      <PickerInput
        value={name}
        label="Collection name"
        placeholder="Collection name"
        onChange={setName}
        onEnter={submit}
        onEscape={cancel}
      />
      <div className="flex gap-2 text-xs font-medium">
        <button
          type="button"
          disabled={isBusy || !name.trim()}
          className="flex h-8 flex-1 items-center justify-center gap-2 rounded bg-accent text-black hover:bg-accent-hover disabled:bg-elevated disabled:text-steel"
          onClick={submit}
        >
          {isBusy && <Loader2 size={14} className="animate-spin" aria-hidden />}
          {isBusy ? 'Creating…' : 'Create & add'}
        </button>
        <button
          type="button"
          disabled={isBusy}
          className="h-8 rounded px-3 text-bright hover:bg-elevated disabled:opacity-60"
          onClick={cancel}
        >
          Cancel
        </button>
      </div>
    </div>
  )
}
