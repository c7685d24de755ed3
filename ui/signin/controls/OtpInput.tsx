import { type AriaAttributes, type Ref, useState } from 'react';
import './OtpInput.css';

interface OtpInputProps extends AriaAttributes {
  ref?: Ref<HTMLInputElement>;
  value: string;
  onChange: (value: string) => void;
  label: string;
  readOnly?: boolean;
  numInputs?: number;
}

const digitsOf = (text: string) => text.replace(/\D/g, '');

/**
 * A code with a box for each digit. It is a single text field, so that a code can be pasted, corrected and read aloud
 * as a whole.
 */
export function OtpInput({ value, onChange, label, numInputs = 6, ...input }: OtpInputProps) {
  /** Index of the box that takes the next digit. */
  const [next, setNext] = useState(0);
  return (
    <div className="otp-input">
      {Array.from({ length: numInputs }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a box is its place
        <span key={place} className={place === Math.min(next, numInputs - 1) ? 'otp-next' : ''} />
      ))}
      <input
        {...input}
        aria-label={label}
        inputMode="numeric"
        autoComplete="one-time-code"
        // biome-ignore lint/a11y/noAutofocus: the page is there for this field alone
        autoFocus
        value={value}
        onSelect={({ currentTarget }) => setNext(currentTarget.selectionStart ?? 0)}
        onChange={({ target }) => {
          const caret = target.selectionStart ?? target.value.length;
          const typed = digitsOf(target.value.slice(0, caret));
          const behind = digitsOf(target.value.slice(caret));
          // If all boxes are full, a typed digit replaces the one behind the caret.
          const surplus = Math.max(0, typed.length + behind.length - numInputs);
          onChange((typed + behind.slice(surplus)).slice(0, numInputs));
        }}
      />
    </div>
  );
}
