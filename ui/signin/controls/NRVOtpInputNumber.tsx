import './NRVOtpInputNumber.css';

interface OtpInputProps {
  value: string;
  onChange: (value: string) => void;
  label: string;
  readOnly?: boolean;
  numInputs?: number;
}

/** A code in boxes. They are one field, so that a code can be pasted, corrected and read aloud as a whole. */
export function NRVOtpInputNumber({ value, onChange, label, readOnly, numInputs = 6 }: OtpInputProps) {
  return (
    <div className="otp-input">
      {Array.from({ length: numInputs }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a box is its place
        <span key={place} className={place === Math.min(value.length, numInputs - 1) ? 'otp-next' : ''} />
      ))}
      <input
        aria-label={label}
        inputMode="numeric"
        autoComplete="one-time-code"
        // biome-ignore lint/a11y/noAutofocus: the page is there for this field alone
        autoFocus
        value={value}
        readOnly={readOnly}
        onChange={({ target }) => onChange(target.value.replace(/\D/g, '').slice(0, numInputs))}
      />
    </div>
  );
}
