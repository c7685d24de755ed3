import type { InputRef } from 'antd';
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { SearchIcon } from '../../icons';
import { eventBus } from '../../services/eventBus';
import { useText } from '../../texts';
import { SearchInput } from '../../widgets/SearchInput';

/** A search field that is a mere icon until it is wanted, and again after Escape or a click elsewhere. */
export function SearchButton({ onChange }: { onChange(text: string): void }) {
  const text = useText();
  const [isOpen, setOpen] = useState(false);
  const field = useRef<InputRef>(null);
  const button = useRef<HTMLButtonElement>(null);
  const close = () => {
    setOpen(false);
    onChange('');
  };
  const leave = useEffectEvent(close);
  useEffect(() => {
    if (!isOpen) return undefined;
    field.current?.focus();
    const openedAt = performance.now();
    // The click that has opened it comes here as well.
    return eventBus.addListener('wrapBoxOnClick', ({ timeStamp = openedAt }) => timeStamp >= openedAt && leave());
  }, [isOpen]);

  const press = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return;
    event.preventDefault(); // the window stays
    flushSync(close);
    button.current?.focus();
  };
  if (isOpen)
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: the field has the keyboard
      <div onKeyDown={press}>
        <SearchInput className="service-search" setInputRef={field} onChange={onChange} />
      </div>
    );
  return (
    <button ref={button} type="button" className="icon-button" title={text('search')} onClick={() => setOpen(true)}>
      <SearchIcon width={18} height={18} color="--Ic04" />
    </button>
  );
}
