/*
 * Keeps one form alive over the settings of a game while its records change underneath. New
 * records give new saved settings, which are merged with what is typed, using the baseline to tell
 * the player's changes from old values. Saving sends a snapshot, reads the user's game again and
 * hands it to `userGameApply`, whose new records come back through the same merge.
 */
import { useEffect, useMemo, useRef } from 'react'
import { useForm } from 'react-hook-form'
import { apiResultOrThrow, serviceContentOrThrow } from '../../../common/serviceAnswer'
import { toastSuccess } from '../../kit/AppToasts'
import { accountGuard } from '../../state/account/accountStores'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import type { GameRecords } from '../../state/gameDetails/gameRecords'
import { answerWithin } from '../../state/loader/answerWithin'
import { useBusyAction } from '../../state/loader/useBusyAction'
import {
  type GameSettings,
  gameSettingsChanges,
  gameSettingsMerge,
  gameSettingsMissing,
  gameSettingsOf,
} from './gameSettings'
import type { EditedGame } from './useEditedGame'

/** The form over the player's settings of one game. What he has changed stays until he saves it or leaves. */
export function useGameSettings({ game, userGame }: GameRecords, userGameApply: EditedGame['userGameApply']) {
  const saved = useMemo(() => gameSettingsOf(game, userGame, ipc.platform), [game, userGame])
  const form = useForm<GameSettings>({ defaultValues: saved })
  const [isSaving, run] = useBusyAction()

  /** The settings as they were loaded or saved last: what differs from them is the player's change. */
  const baseline = useRef(saved)
  useEffect(() => {
    // On the first run the form already holds these settings, so there is nothing to merge.
    if (baseline.current === saved) return
    // The merge needs the old baseline, so this comes before the baseline is replaced.
    form.reset(gameSettingsMerge(saved, baseline.current, form.getValues()))
    baseline.current = saved
  }, [saved, form])

  const settings = form.watch()
  // Compares what would be sent, not what is typed: a blank added after a title is trimmed away
  // and does not count as a change.
  const changesText = (settings: GameSettings) => JSON.stringify(gameSettingsChanges(settings, game))
  const missingText = gameSettingsMissing(settings)

  const store = async (sent: GameSettings) => {
    const isCurrentAccount = accountGuard()
    const { files, preferences } = gameSettingsChanges(sent, game)
    await useGameDetailsStore.getState().userFilesUpdate(files)
    // The baseline still holds the settings from before this save, so the first argument has the
    // old commands and the second the new ones.
    await ipc.apiEmulator.programsSaved(
      { commands: gameSettingsChanges(baseline.current, game).files.map(({ emulatorCommands }) => emulatorCommands) },
      { commands: files.map(({ emulatorCommands }) => emulatorCommands) },
    )
    apiResultOrThrow(await ipc.apiVantor.userGamePreferencesPatch(game.id, preferences), 'Could not save game settings')
    const answer = serviceContentOrThrow(await ipc.apiVantor.userGameGet(game.id), 'Could not save titles')
    if (!isCurrentAccount()) return
    // Changes made while the service was saving are not saved yet.
    baseline.current = sent
    // The baseline has to be moved first, as the new records start a merge against it. If the
    // title was X, A was sent and the player typed X again meanwhile, X differs from A and stays;
    // against the old baseline it would look untouched and turn into A.
    userGameApply(answer)
    toastSuccess('Game settings saved')
  }

  return {
    form,
    isSaving,
    missingText,
    isChanged: changesText(settings) !== changesText(saved),
    save: () =>
      run(async () => {
        // A copy, so that typing during the calls changes neither what is sent nor the later
        // baseline.
        const sent = structuredClone(form.getValues())
        if (userGame?.userFiles.length && !gameSettingsMissing(sent)) await answerWithin(store(sent))
      }),
  }
}
