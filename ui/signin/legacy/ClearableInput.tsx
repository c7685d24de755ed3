import { type ChangeEvent, type KeyboardEventHandler, type Ref, useRef, useState } from 'react';
import { DeleteIcon } from '../../icons';
import { useText } from '../../texts';

interface ClearableInputProps {
  type?: string;
  placeholder?: string;
  name?: string;
  value: string;
  /** `event` is null if the button has emptied the field. */
  onChange: (change: { inputVale: string; target: HTMLInputElement | null; event: ChangeEvent | null }) => void;
  onFocus?: () => void;
  onKeyDown?: KeyboardEventHandler<HTMLInputElement>;
  onClearInput?: () => void;
  setInputRef?: Ref<HTMLInputElement>;
  wrapperClassName?: string;
}

/** A field with a button that empties it. The button is there from the first focus until the field is left empty. */
export function ClearableInput(props: ClearableInputProps) {
  const { wrapperClassName, onChange, onFocus, onClearInput, setInputRef, ...input } = props;
  const text = useText();
  const [canClear, setCanClear] = useState(false);
  const wrapper = useRef<HTMLSpanElement>(null);
  return (
    <span ref={wrapper} className={wrapperClassName}>
      <input
        {...input}
        ref={setInputRef}
        aria-label={input.placeholder}
        onChange={event => onChange({ inputVale: event.target.value, target: event.target, event })}
        onFocus={() => {
          setCanClear(true);
          onFocus?.();
        }}
        onBlur={() => setCanClear(input.value !== '')}
      />
      {canClear && (
        <button
          type="button"
          aria-label={text('delete')}
          onMouseDown={event => event.preventDefault()} // the field keeps the focus
          onClick={() => {
            setCanClear(false);
            onClearInput?.();
            onChange({ inputVale: '', target: wrapper.current?.querySelector('input') ?? null, event: null });
          }}
        >
          <DeleteIcon width={16} height={16} color="--Ic10" />
        </button>
      )}
    </span>
  );
}
