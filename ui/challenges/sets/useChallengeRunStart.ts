import { useNavigate } from 'react-router'

/** Opens the stage at an address of `challengeRunHref`. */
export function useChallengeRunStart(): (href: string) => void {
  const navigate = useNavigate()
  // A second press, before the dialog is gone, must not leave a second step to go back.
  return (href) => navigate(href, { replace: window.location.pathname === '/webEmulator/challenge' })
}
