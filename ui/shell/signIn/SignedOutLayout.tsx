import { useState } from 'react'
import { Navigate, Outlet } from 'react-router'
import mark from '../../../resources/icons/vantor.svg'
import { useFocusSteering } from '../../input/useFocusSteering'
import { PixelBackdrop } from '../../kit/PixelBackdrop'
import { useAuth } from '../../state/account/AuthenticationProvider'
import './signIn.css'

/** What a player sees who is not signed in. */
export function SignedOutLayout() {
  const { token } = useAuth()
  useFocusSteering()
  // The browser's history can lead back here from the library.
  const [isSignedIn] = useState(token !== null)
  if (isSignedIn && token !== null) return <Navigate to="/library/dashboard" replace />
  return (
    <div className="relative isolate h-full overflow-hidden bg-deep">
      <PixelBackdrop />
      <main className="flex h-full flex-col items-center overflow-y-auto px-6 py-5">
        <div className="my-auto flex flex-col items-center gap-6">
          <div className="flex items-center gap-3">
            <img src={mark} alt="" className="size-11" />
            <span className="font-semibold text-2xl text-bright tracking-tight">Vantor</span>
          </div>
          <Outlet />
        </div>
      </main>
    </div>
  )
}
