import './StateMark.css';

const SIGNS = {
  confirm: 'M9.4 9.3a2.7 2.7 0 1 1 4.1 2.3c-.9.5-1.5 1-1.5 2.1M12 16.8v.1',
  info: 'M12 11.2v5.3M12 7.6v.1',
  warning: 'M12 7.2v6M12 16.6v.1',
  error: 'm9 9 6 6m0-6-6 6',
  success: 'm8 12.4 2.8 2.8L16.2 9.4',
};

/** A filled disc whose sign and colour show how something went. */
export function StateMark({ kind, className = '' }: { kind: keyof typeof SIGNS; className?: string }) {
  return (
    <svg className={`state-mark state-mark-${kind} ${className}`} viewBox="0 0 24 24" aria-hidden="true">
      <circle cx="12" cy="12" r="10" />
      <path d={SIGNS[kind]} />
    </svg>
  );
}
