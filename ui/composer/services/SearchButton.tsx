import type { InputRef } from 'antd';
import { type KeyboardEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { SearchIcon } from '../../icons';
import { useText } from '../../texts';
import { SearchInput } from '../../widgets/SearchInput';
import { useOutsidePress } from '../../widgets/useOutsidePress';

interface SearchButtonProps {
  /** Holds what was found: a click there is none elsewhere. */
  results: RefObject<Element | null>;
  onChange(text: string): void;
}

function SearchField({ results, onChange, close }: SearchButtonProps & { close(): void }) {
  const field = useRef<InputRef>(null);
  useEffect(() => field.current?.focus(), []);
  useOutsidePress(results, close);
  return <SearchInput className="service-search" setInputRef={field} onChange={onChange} />;
}

/** A search field that is a mere icon until it is wanted, and again after Escape or a click elsewhere. */
export function SearchButton({ results, onChange }: SearchButtonProps) {
  const text = useText();
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const close = () => {
    setOpen(false);
    onChange('');
  };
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
        <SearchField {...{ results, onChange, close }} />
      </div>
    );
  return (
    <button ref={button} type="button" className="icon-button" title={text('search')} onClick={() => setOpen(true)}>
      <SearchIcon width={18} height={18} color="--Ic04" />
    </button>
  );
}
