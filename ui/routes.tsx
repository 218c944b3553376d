import { Navigate, Route, Routes } from 'react-router'
import { LibraryWelcomePage } from './library/welcome/LibraryWelcomePage'
import { LibraryLayout } from './shell/layouts/LibraryLayout'
import { SignedInLayout } from './shell/layouts/SignedInLayout'
import { AuthPage } from './shell/signIn/AuthPage'
import { DeviceLoginPage } from './shell/signIn/DeviceLoginPage'
import { ForgotPasswordPage } from './shell/signIn/ForgotPasswordPage'
import { SignedOutLayout } from './shell/signIn/SignedOutLayout'
import { SignUpPage } from './shell/signIn/SignUpPage'

// Large screens that few players open come with `lazy(() => import(…))`.
export const AppRoutes = () => (
  <Routes>
    <Route element={<SignedOutLayout />}>
      <Route path="/auth" element={<AuthPage />} />
      <Route path="/login" element={<DeviceLoginPage />} />
      <Route path="/signup" element={<SignUpPage />} />
      <Route path="/forgot-password" element={<ForgotPasswordPage />} />
    </Route>
    <Route element={<SignedInLayout />}>
      <Route path="/library" element={<LibraryLayout />}>
        <Route path="dashboard" element={<LibraryWelcomePage />} />
      </Route>
    </Route>
    <Route path="*" element={<Navigate to="/library/dashboard" replace />} />
  </Routes>
)
