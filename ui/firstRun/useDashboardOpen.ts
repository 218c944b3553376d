import { useNavigate } from 'react-router'
import { DASHBOARD } from '../state/navigation/useBackGo'

/** Ends the wizard. The dashboard replaces it in the history, so that going back does not open it again. */
export function useDashboardOpen(): () => void {
  const navigate = useNavigate()
  return () => navigate(DASHBOARD, { replace: true })
}
