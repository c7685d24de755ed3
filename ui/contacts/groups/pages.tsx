/** What the pages of the detail panel are made of. */
import { Switch } from 'antd';
import { type ReactNode, useState } from 'react';
import { ArrowRightIcon, BackIcon } from '../../icons';

export type DetailPage = 'members' | 'manager' | 'administrators' | 'notice';

/** Leads from one page to others. */
export interface PlaceProps {
  /** The page that one comes from: the keyboard is back on the row that has led there. */
  from?: DetailPage;
  onShow(page: DetailPage): void;
}

interface SubPageProps {
  title: string;
  onBack(): void;
  className?: string;
  children: ReactNode;
}

/** A page that leads back to the one before it. */
export const SubPage = ({ title, onBack, className = '', children }: SubPageProps) => (
  <section className={`detail-page ${className}`} aria-label={title}>
    {/* biome-ignore lint/a11y/noAutofocus: a key press has led here, and what it was pressed on is gone */}
    <button type="button" className="detail-back" autoFocus onClick={onBack}>
      <BackIcon width={20} height={20} color="--Ic04" />
      {title}
    </button>
    {children}
  </section>
);

interface LinkRowProps {
  title: string;
  /** The keyboard begins here. */
  autoFocus?: boolean;
  children?: ReactNode;
  onClick(): void;
}

/** Leads to another page or window. */
export const LinkRow = ({ title, children, ...button }: LinkRowProps) => (
  <button type="button" className="detail-row" {...button}>
    <span>
      {title}
      {children}
    </span>
    <ArrowRightIcon width={12} height={12} color="--Ic07" isPointer={false} />
  </button>
);

interface SwitchRowProps {
  title: string;
  isOn: boolean;
  /** The switch is busy until this has ended, and follows what the server makes of it. */
  onChange(isOn: boolean): Promise<unknown>;
}

export function SwitchRow({ title, isOn, onChange }: SwitchRowProps) {
  const [isWorking, setWorking] = useState(false);
  const change = async (isOn: boolean) => {
    setWorking(true);
    await onChange(isOn);
    setWorking(false);
  };
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is one
    <label className="detail-row">
      <span>{title}</span>
      <Switch size="small" checked={isOn} loading={isWorking} onChange={isOn => void change(isOn)} />
    </label>
  );
}
