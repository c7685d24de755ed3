import type { InputRef } from 'antd';
import { type KeyboardEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { SearchIcon } from '../../icons';
import { useText } from '../../texts';
import { SearchInput } from '../../widgets/SearchInput';
import { useOutsidePress } from '../../widgets/useOutsidePress';

interface SearchButtonProps {
  /** The element with the results: clicks in it don't close the search. */
  results: RefObject<Element | null>;
  onChange(text: string): void;
}

function SearchField({ results, onChange, close }: SearchButtonProps & { close(): void }) {
  const field = useRef<InputRef>(null);
  useEffect(() => field.current?.focus(), []);
  useOutsidePress(results, close);
  return <SearchInput className="service-search" setInputRef={field} onChange={onChange} />;
}

/** A button that opens a search field. Escape or a click elsewhere closes it again. */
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
    event.preventDefault(); // otherwise Escape also closes the window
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
