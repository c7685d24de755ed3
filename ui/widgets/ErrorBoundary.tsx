import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ExceptionReporter } from '../services/exceptionReporter';
import { logger } from '../services/logger';

interface ErrorBoundaryProps {
  children: ReactNode;
  /** Stands in for what can't be drawn; `retry` draws it once more. */
  fallback: ReactNode | ((retry: () => void) => ReactNode);
  /** What is drawn: another one is tried anew. */
  subject?: unknown;
  onError?: () => void;
}

/** One broken message in a long list fails again at every step through it: the makers hear of it once. */
const reported = new Set<string>();

/** What fails inside costs no more than its own place. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasError: boolean; subject?: unknown }> {
  override state = { hasError: false, subject: this.props.subject };

  static getDerivedStateFromError = () => ({ hasError: true });

  static getDerivedStateFromProps = ({ subject }: ErrorBoundaryProps, state: { subject?: unknown }) =>
    subject === state.subject ? null : { hasError: false, subject };

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    logger.error('render ErrorBoundary componentDidCatch**********', error, componentStack);
    const errorMsg = String(error);
    if (!reported.has(errorMsg))
      ExceptionReporter.sendException({
        errorUrl: 'render ErrorBoundary componentDidCatch',
        errorInfo: { errorMsg, errorStack: (error as Partial<Error>)?.stack, errorInfo: componentStack },
      });
    reported.add(errorMsg);
    this.props.onError?.();
  }

  override render() {
    const { children, fallback } = this.props;
    if (!this.state.hasError) return children;
    return typeof fallback === 'function' ? fallback(() => this.setState({ hasError: false })) : fallback;
  }
}
