import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ExceptionReporter } from '../services/exceptionReporter';
import { logger } from '../services/logger';

interface ErrorBoundaryProps {
  children: ReactNode;
  /** Drawn in place of children that have failed; `retry` tries to draw them again. */
  fallback: ReactNode | ((retry: () => void) => ReactNode);
  /** What the children show. When it changes they are tried again. */
  subject?: unknown;
  onError?: () => void;
}

/**
 * A broken message in a long list fails again whenever the list is drawn, but is reported to the developers only once.
 */
const reported = new Set<string>();

/** Replaces children that fail while they are drawn, so that everything around them goes on working. */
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
