import { Component, type ReactNode } from 'react'

export interface ErrorScreenProps {
  /** Draws the failed part again. */
  reset(): void
}

interface ErrorBoundaryProps {
  /** Another value draws the children again, such as the path of the screen that failed. */
  resetKey?: unknown
  /** For data that must not be shown once more. React writes the error itself into the log. */
  onError?: () => void
  /** May call hooks. */
  fallback: (props: ErrorScreenProps) => ReactNode
  children: ReactNode
}

interface ErrorBoundaryState {
  isFailed: boolean
  resetKey: unknown
}

/** Puts something else in the place of a screen, or a part of one, that cannot be drawn. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  override state: ErrorBoundaryState = { isFailed: false, resetKey: this.props.resetKey }

  static getDerivedStateFromError(): Partial<ErrorBoundaryState> {
    return { isFailed: true }
  }

  static getDerivedStateFromProps({ resetKey }: ErrorBoundaryProps, state: ErrorBoundaryState) {
    return Object.is(resetKey, state.resetKey) ? null : { isFailed: false, resetKey }
  }

  override componentDidCatch() {
    this.props.onError?.()
  }

  reset = () => this.setState({ isFailed: false })

  override render() {
    return this.state.isFailed ? <Fallback draw={this.props.fallback} reset={this.reset} /> : this.props.children
  }
}

interface FallbackProps extends ErrorScreenProps {
  draw: ErrorBoundaryProps['fallback']
}

/** A component of its own, since `fallback` may call hooks and `ErrorBoundary` is a class. */
const Fallback = ({ draw, reset }: FallbackProps) => draw({ reset })
