// The window's own history goes on behind a sign-in and behind the TV mode. "Back" must lead neither into the pages of the
// last player nor into the TV mode, so the entry at which the player's own pages begin is kept for as long as the window.

const START = 'historyStart'

const indexGet = () => window.navigation?.currentEntry?.index ?? 0

/** From now on the player's own pages begin with the shown one. */
export function historyStartMark(): void {
  sessionStorage.setItem(START, String(indexGet()))
}

/** Whether the entry that lies this many steps before the shown one belongs to the player. */
export function canHistoryGoBack(steps = 1): boolean {
  return indexGet() - steps >= Number(sessionStorage.getItem(START) ?? 0)
}
