import type { InputRef } from 'antd';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { SearchIcon } from '../../icons';
import { eventBus } from '../../services/eventBus';
import { useText } from '../../texts';
import { SearchInput } from '../../widgets/SearchInput';

/** A search field that is a mere icon until it is wanted, and again after a click elsewhere. */
export function SearchButton({ onChange }: { onChange(text: string): void }) {
  const text = useText();
  const [isOpen, setOpen] = useState(false);
  const field = useRef<InputRef>(null);
  const leave = useEffectEvent(() => {
    setOpen(false);
    onChange('');
  });
  useEffect(() => {
    if (!isOpen) return undefined;
    field.current?.focus();
    const openedAt = performance.now();
    // The click that has opened it comes here as well.
    return eventBus.addListener('wrapBoxOnClick', ({ timeStamp = openedAt }) => timeStamp >= openedAt && leave());
  }, [isOpen]);

  if (isOpen) return <SearchInput className="service-search" setInputRef={field} onChange={onChange} />;
  return (
    <button type="button" className="icon-button" title={text('search')} onClick={() => setOpen(true)}>
      <SearchIcon width={18} height={18} color="--Ic04" />
    </button>
  );
}
