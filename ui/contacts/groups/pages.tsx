/** What the pages of the detail panel are made of. */
import { Switch } from 'antd';
import { type ReactNode, useState } from 'react';
import { ArrowRightIcon, BackIcon } from '../../icons';

export type DetailPage = 'members' | 'manager' | 'administrators';

/** A page that leads back to the one before it. */
export const SubPage = ({ title, onBack, children }: { title: string; onBack(): void; children: ReactNode }) => (
  <section className="detail-page" aria-label={title}>
    <button type="button" className="detail-back" onClick={onBack}>
      <BackIcon width={20} height={20} color="--Ic04" />
      {title}
    </button>
    {children}
  </section>
);

/** Leads to another page or window. */
export const LinkRow = ({ title, children, onClick }: { title: string; children?: ReactNode; onClick(): void }) => (
  <button type="button" className="detail-row" onClick={onClick}>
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
