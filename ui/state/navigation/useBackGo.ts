import { useNavigate } from 'react-router'
import { canHistoryGoBack } from './historyStart'
import { useHistoryNavigate } from './useHistoryNavigate'

export const DASHBOARD = '/library/dashboard/'

/** One screen back: in the in-app history, else in the window's own, else to the dashboard. */
export function useBackGo(): () => void {
  const navigate = useNavigate()
  const { back } = useHistoryNavigate()
  return () => {
    if (back()) return
    if (canHistoryGoBack()) navigate(-1)
    else navigate(DASHBOARD, { replace: true })
  }
}
