import type { ReactNode } from 'react'
import { TextButton } from '../../kit/ComponentKit'
import { ErrorBoundary } from '../../kit/ErrorBoundary'
import { SectionHeader } from '../../kit/SectionHeader'

interface DashboardSectionProps {
  /** Stands above the notice when the section cannot be drawn. */
  title: string
  /** Holds what the section shows. */
  loader?: { clear(): void }
  /** Where the page loads what the section shows. */
  onRetry?: () => void
  children: ReactNode
}

/** A section that cannot be drawn, for instance because of a damaged record, leaves the others in place. */
export const DashboardSection = ({ title, loader, onRetry, children }: DashboardSectionProps) => (
  <ErrorBoundary
    // The loader would hand the same data to the next visit of the dashboard.
    onError={loader?.clear}
    fallback={({ reset }) => (
      <section aria-label={title}>
        <SectionHeader title={title} />
        <p role="status" className="mt-3 text-sm">
          This section could not be shown.{' '}
          <TextButton
            onClick={() => {
              onRetry?.()
              reset()
            }}
          >
            Try again
          </TextButton>
        </p>
      </section>
    )}
  >
    {children}
  </ErrorBoundary>
)
