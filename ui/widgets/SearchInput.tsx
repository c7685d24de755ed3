import { Input, type InputRef } from 'antd';
import { type FocusEvent, type MouseEvent, type Ref, type SyntheticEvent, useImperativeHandle, useState } from 'react';
import { SearchIcon } from '../icons';
import { useText } from '../texts';

export interface SearchBox {
  clearInput(event?: Pick<MouseEvent, 'stopPropagation'>): void;
  /** Sets the text without calling `onChange`. */
  setInput(text: string): void;
}

interface SearchInputProps {
  /** The text at the beginning. */
  defaultText?: string;
  /** Not called while an input method is still composing a word. `event` is missing when the field was cleared. */
  onChange?: (text: string, event?: SyntheticEvent<HTMLInputElement>) => void;
  onFocus?: (event: FocusEvent<HTMLInputElement>) => void;
  onClearInput?: (event?: Pick<MouseEvent, 'stopPropagation'>) => void;
  setInputRef?: Ref<InputRef>;
  setRef?: Ref<SearchBox>;
  placeholder?: string;
  className?: string;
}

export function SearchInput({
  defaultText = '',
  onChange,
  onFocus,
  onClearInput,
  setInputRef,
  setRef,
  placeholder,
  className = '',
}: SearchInputProps) {
  const text = useText();
  const [typed, setTyped] = useState(defaultText);
  const clearInput: SearchBox['clearInput'] = event => {
    event?.stopPropagation();
    setTyped('');
    onChange?.('');
    onClearInput?.(event);
  };
  useImperativeHandle(setRef, () => ({ clearInput, setInput: setTyped }));
  return (
    // The pop-up with the results closes at clicks outside of it, so clicks in this box must not reach the page.
    // biome-ignore lint/a11y/noStaticElementInteractions: the box itself draws nothing
    // biome-ignore lint/a11y/useKeyWithClickEvents: the box itself does nothing
    <div className={`search-input-box ${className}`} onClick={event => event.stopPropagation()}>
      <Input
        ref={setInputRef}
        name="top-search"
        value={typed}
        prefix={<SearchIcon width={16} height={16} color="--Ic06" isPointer={false} />}
        placeholder={placeholder ?? text('search')}
        aria-label={placeholder ?? text('search')}
        allowClear={{ label: text('clearSearch') }}
        onFocus={onFocus}
        onChange={event => {
          // The widget library reports its clear button as a change with a click event.
          if (event.type === 'click') return clearInput(event);
          setTyped(event.target.value);
          // While an input method composes a word, `onCompositionEnd` below reports the result.
          if (!(event.nativeEvent as InputEvent).isComposing) onChange?.(event.target.value, event);
        }}
        onCompositionEnd={event => onChange?.(event.currentTarget.value, event)}
      />
    </div>
  );
}
