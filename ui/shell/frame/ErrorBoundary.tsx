import { Component, type ReactNode } from 'react'

export interface ErrorScreenProps {
  /** Draws the failed part again. */
  reset(): void
}

interface ErrorBoundaryProps {
  /** Another value draws the children again, such as the path of the screen that failed. */
  resetKey?: string
  fallback: (props: ErrorScreenProps) => ReactNode
  children: ReactNode
}

interface ErrorBoundaryState {
  isFailed: boolean
  resetKey: string | undefined
}

/** Puts another screen in the place of one that cannot be drawn. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  override state: ErrorBoundaryState = { isFailed: false, resetKey: this.props.resetKey }

  static getDerivedStateFromError(): Partial<ErrorBoundaryState> {
    return { isFailed: true }
  }

  static getDerivedStateFromProps({ resetKey }: ErrorBoundaryProps, state: ErrorBoundaryState) {
    return resetKey === state.resetKey ? null : { isFailed: false, resetKey }
  }

  reset = () => this.setState({ isFailed: false })

  override render() {
    return this.state.isFailed ? this.props.fallback({ reset: this.reset }) : this.props.children
  }
}
