import { Button } from 'antd';
import { useEffect, useState } from 'react';

const SECONDS = 60;

interface CountdownCodeButtonProps {
  label: string;
  /** The label while the user has to wait for the next code. */
  countingLabel: (seconds: number) => string;
  /** Begins with the countdown, because a code has just been sent. */
  autoCountdown?: boolean;
  /** Answers false if no code was sent, so that the user can try again at once. */
  onClick: () => Promise<boolean>;
}

/** Requests a code, and is then disabled for a minute. */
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
        if (!(await onClick())) setSeconds(-1);
      }}
    >
      {isCounting ? countingLabel(seconds) : label}
    </Button>
  );
}
