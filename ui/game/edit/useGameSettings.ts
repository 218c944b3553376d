/*
 * Keeps a form over one game's settings in step with the saved records and sends the changes to
 * the service. Records flow into `saved`, and the effect merges them into the form against
 * `baseline`. Saving sends a snapshot, reads the record back and applies it, which brings new
 * records in by the same path.
 */
import { useEffect, useMemo, useRef, useState } from 'react'
import { useForm } from 'react-hook-form'
import { apiResultOrThrow, serviceContentOrThrow } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { accountGuard } from '../../state/account/accountStores'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import {
  type GameSettings,
  gameSettingsChanges,
  gameSettingsMerge,
  gameSettingsMissing,
  gameSettingsOf,
} from './gameSettings'
import type { EditedGame, GameRecords } from './useEditedGame'

const NOT_SAVED = 'Could not save game settings'

/** The form over the player's settings of one game. What he has changed stays until he saves it or leaves. */
export function useGameSettings({ game, userGame }: GameRecords, userGameApply: EditedGame['userGameApply']) {
  // The effect below compares by identity, so without the memo each render would trigger a merge.
  const saved = useMemo(() => gameSettingsOf(game, userGame, ipc.platform), [game, userGame])
  const form = useForm<GameSettings>({ defaultValues: saved })
  const [isSaving, setIsSaving] = useState(false)
  const isSavingNow = useRef(false)

  /** From here on changes count as the player's. */
  const baseline = useRef(saved)
  useEffect(() => {
    if (baseline.current === saved) return
    // The merge needs the old baseline to tell edits from saved values, so the baseline moves on
    // only afterwards.
    form.reset(gameSettingsMerge(saved, baseline.current, form.getValues()))
    baseline.current = saved
  }, [saved, form])

  const settings = form.watch()
  const changesText = (settings: GameSettings) => JSON.stringify(gameSettingsChanges(settings, game))
  const missingText = gameSettingsMissing(settings)

  const store = async (sent: GameSettings) => {
    // Remembers the account at the start. If it has changed by the end, the answer is dropped
    // without a toast.
    const isCurrentAccount = accountGuard()
    const { files, preferences } = gameSettingsChanges(sent, game)
    // The steps run in order: a failure here throws before the preferences are sent.
    await useGameDetailsStore.getState().userFilesUpdate(files)
    apiResultOrThrow(await ipc.apiVantor.userGamePreferencesPatch(game.id, preferences), NOT_SAVED)
    const answer = serviceContentOrThrow(await ipc.apiVantor.userGameGet(game.id), 'Could not save titles')
    if (!isCurrentAccount()) return
    // What was typed while the service was at work is not saved yet.
    baseline.current = sent
    // Comes after the baseline is set. If "A" was sent and "AB" typed meanwhile, "AB" differs from
    // the baseline and counts as an edit.
    userGameApply(answer)
    toastSuccess('Game settings saved')
  }

  return {
    form,
    isSaving,
    missingText,
    isChanged: changesText(settings) !== changesText(saved),
    save: async () => {
      // A copy, so that typing during the requests cannot alter what is being sent.
      const sent = structuredClone(form.getValues())
      // The ref changes at once, whereas isSaving changes with the next render and would let a
      // quick second call through.
      if (isSavingNow.current || !userGame?.userFiles.length || gameSettingsMissing(sent)) return
      isSavingNow.current = true
      setIsSaving(true)
      try {
        await store(sent)
      } catch (error) {
        // The error ends here, so the flags below are reset after a failure too and the player can
        // try again.
        console.error('[EditGameModal] The settings were not saved:', error)
        toastError(ipcErrorMessage(error, NOT_SAVED))
      }
      isSavingNow.current = false
      setIsSaving(false)
    },
  }
}
