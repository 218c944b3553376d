import { useNavigate } from 'react-router'
import { DASHBOARD } from '../state/navigation/useBackGo'

/** The end of the wizard. Going back from the dashboard must not lead into it again. */
export function useDashboardOpen(): () => void {
  const navigate = useNavigate()
  return () => navigate(DASHBOARD, { replace: true })
}
