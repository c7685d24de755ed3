import { Button } from 'antd';
import { useEffect, useState } from 'react';

const SECONDS = 60;

interface CountdownCodeButtonProps {
  label: string;
  /** Shown while another code has to wait. */
  countingLabel: (seconds: number) => string;
  /** A code has just gone out when the button appears. */
  autoCountdown?: boolean;
  /** Answers false where no code went out and the next try needn't wait. */
  onClick: () => unknown;
}

/** Asks for a code, and then not again for a minute. */
export function CountdownCodeButton({ label, countingLabel, autoCountdown, onClick }: CountdownCodeButtonProps) {
  const [seconds, setSeconds] = useState(autoCountdown ? SECONDS : -1);
  const isCounting = seconds >= 0;
  useEffect(() => {
    if (!isCounting) return;
    const timer = setInterval(() => setSeconds(seconds => seconds - 1), 1000);
    return () => clearInterval(timer);
  }, [isCounting]);
  return (
    <Button
      type="link"
      className="login-link"
      disabled={isCounting}
      onClick={async () => {
        setSeconds(SECONDS);
        if ((await onClick()) === false) setSeconds(-1);
      }}
    >
      {isCounting ? countingLabel(seconds) : label}
    </Button>
  );
}
