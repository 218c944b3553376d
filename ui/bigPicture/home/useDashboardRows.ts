import { useMemo } from 'react'
import type { DashboardRow } from '../kit/DashboardRow'
import { useContinuePlayingRow } from './useContinuePlayingRow'

/** The rows of the dashboard from top to bottom, without those that have nothing to show. */
export function useDashboardRows(): DashboardRow[] {
  const rows = [useContinuePlayingRow()]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list is as new as its newest row.
  return useMemo(() => rows.filter(({ isShown }) => isShown), rows)
}
