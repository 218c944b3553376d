import type { Credentials } from '../../../common/channel/localStorage'
import { retroarchConfigValuesGet, retroarchConfigWrite } from './retroarchConfig'

const SIGN_IN_SWITCHES = [
  'cheevos_richpresence_enable',
  'cheevos_visibility_unlock',
  'cheevos_visibility_mastery',
  'cheevos_visibility_lboard_start',
  'cheevos_visibility_lboard_submit',
  'cheevos_visibility_lboard_trackers',
]

/**
 * RetroArch signs in to RetroAchievements by itself, with the name and password of the player. One who has none must not
 * earn achievements for another player of this computer, whom an earlier launch has signed in. A sign-in that was typed
 * into RetroArch itself stays.
 */
export function retroarchSignInWrite(configPath: string, credentials: Credentials): void {
  const username = credentials.retroAchievements?.username.trim()
  const password = credentials.retroAchievements?.password.trim()
  const { cheevos_username: usernameBefore } = retroarchConfigValuesGet(configPath)
  // RetroArch prefers the token of its last sign-in to a password.
  const tokenForget: Record<string, string> = usernameBefore && usernameBefore !== username ? { cheevos_token: '' } : {}
  if (username && password) {
    retroarchConfigWrite(configPath, {
      ...tokenForget,
      cheevos_enable: 'true',
      cheevos_username: username,
      cheevos_password: password,
      ...Object.fromEntries(SIGN_IN_SWITCHES.map((key) => [key, 'true'])),
    })
    return
  }
  const others = Object.values(credentials.retroAchievementsByAccount ?? {})
  if (others.some((other) => other.username.trim() === usernameBefore))
    retroarchConfigWrite(configPath, { ...tokenForget, cheevos_username: '', cheevos_password: '' })
}
