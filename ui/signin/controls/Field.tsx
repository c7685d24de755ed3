import { type ComponentProps, useEffect, useRef } from 'react';
import { MarkedField } from '../../widgets/MarkedField';
import type { Attempt } from '../useAttempt';

interface FieldProps {
  attempt: Pick<Attempt, 'fault' | 'unmark'>;
  name: string;
  children: ComponentProps<typeof MarkedField>['children'];
}

/** A field with what the last attempt found wrong in it. It gets the focus then. */
export function Field({ attempt: { fault, unmark }, name, children }: FieldProps) {
  const box = useRef<HTMLDivElement>(null);
  const own = fault?.field === name ? fault : undefined;
  useEffect(() => {
    if (own) box.current?.querySelector<HTMLElement>('input, textarea')?.focus();
  }, [own]);
  return (
    <div ref={box} onChange={unmark}>
      <MarkedField fault={own?.message}>{children}</MarkedField>
    </div>
  );
}
