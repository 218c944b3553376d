import { useEffect, useState } from 'react'
import { Navigate, Outlet } from 'react-router'
import { useUnlockToasts } from '../../achievements/useUnlockToasts'
import { useImportResume } from '../../folders/import/useImportResume'
import { GameMatchHost } from '../../gamePage/match/GameMatchHost'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ContextMenuProvider } from '../../kit/ContextMenuProvider'
import { ModalProvider } from '../../kit/ModalProvider'
import { PlayerBar } from '../../music/bar/PlayerBar'
import { HalloweenAtmosphere } from '../../music/halloween/HalloweenAtmosphere'
import { PlaylistProvider } from '../../music/player/PlaylistProvider'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { useProfileCatchUp } from '../../state/account/useProfileCatchUp'
import { useOwnRaPair } from '../../state/achievements/raPairs'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { GamePlayProvider } from '../../state/play/GamePlayProvider'
import { ProgramQuestionDialog } from '../../state/play/ProgramQuestionDialog'
import { SaveNotices } from '../../state/play/SaveNotices'
import { UpdateReminderProvider } from '../updates/UpdateReminderProvider'
import { AppBootstrapProvider } from './AppBootstrapProvider'

const CORE_TOAST_MS = 4000
const toastsByKind = { success: toastSuccess, error: toastError }

/** Around every screen of a signed-in player. What it holds lives on while the player moves between them. */
export function SignedInLayout() {
  const { token } = useAuth()
  // The browser's history can lead back here after the player has signed out.
  const [isSignedOut] = useState(token === null)
  const isBigPicture = useBigPictureStore((state) => state.isActive)
  useProfileCatchUp()
  useOwnRaPair()
  useImportResume()
  useUnlockToasts()

  useEffect(
    () =>
      ipc.windowControls.onToastMessage((kind, text, durationMs) => {
        toastsByKind[kind]?.(text, durationMs ?? CORE_TOAST_MS)
      }),
    [],
  )

  if (isSignedOut && token === null) return <Navigate to="/login/" replace />
  return (
    <AppBootstrapProvider>
      {/* Outside of `GamePlayProvider`, because the music player does not pause for a running game. */}
      <PlaylistProvider>
        <UpdateReminderProvider>
          <GamePlayProvider>
            <SaveNotices />
            <ContextMenuProvider>
              <ModalProvider>
                <div className="flex h-full flex-col">
                  <div className="min-h-0 flex-1">
                    <Outlet />
                  </div>
                  {!isBigPicture && <PlayerBar />}
                </div>
                <GameMatchHost />
                <ProgramQuestionDialog />
                <HalloweenAtmosphere />
              </ModalProvider>
            </ContextMenuProvider>
          </GamePlayProvider>
        </UpdateReminderProvider>
      </PlaylistProvider>
    </AppBootstrapProvider>
  )
}
