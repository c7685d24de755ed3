import { Button } from 'antd';
import type { ReactNode } from 'react';
import { ArrowRightIcon, DailyReportIcon, OnlyYouIcon, SuperviseTaskIcon } from '../../icons';
import { useSender } from '../../services/people';
import { useText } from '../../texts';
import { Avatar } from '../../widgets/Avatar';
import './AssistantCard.css';

interface AssistantCardProps {
  kind: 'dailyReport' | 'supervisoryTask';
  /** Whether only the user sees it. */
  isPrivate?: boolean;
  children?: ReactNode;
}

/** The frame of a card that the assistant has made from a conversation. */
export function AssistantCard({ kind, isPrivate, children }: AssistantCardProps) {
  const text = useText();
  const Icon = kind === 'dailyReport' ? DailyReportIcon : SuperviseTaskIcon;
  return (
    <div className="assistant-card">
      <header>
        <Icon width={16} height={16} color="--Te01" isPointer={false} />
        <strong>{text(kind)}</strong>
        {isPrivate && (
          <small>
            <OnlyYouIcon width={12} height={12} color="--Te10" isPointer={false} />
            {text('onlyYou')}
          </small>
        )}
      </header>
      {children}
      <footer>{text('poweredByAi')}</footer>
    </div>
  );
}

/** The button that opens the whole report, task or approval. */
export const CardButton = ({ children, onClick }: { children: string; onClick(): void }) => (
  <Button block onClick={onClick}>
    {children}
    <ArrowRightIcon width={12} height={12} color="--Ic05" />
  </Button>
);

/** One line of a card: a name and its value. */
export const CardRow = ({ icon, name, children }: { icon?: ReactNode; name: string; children: ReactNode }) => (
  <div className="assistant-card-row">
    {icon}
    <span>{name}：</span>
    <div>{children}</div>
  </div>
);

interface CardPersonProps {
  id?: string;
  name?: string;
  lastUpdate?: string | number;
}
/** Somebody by their name in the window's language, or by the card's `name` while the directory knows none. */
export function CardPerson({ id, name, lastUpdate }: CardPersonProps) {
  const shown = useSender(id)?.name || name;
  return (
    <span className="card-person">
      <i>
        <Avatar userId={id} username={shown} lastUpdate={lastUpdate} onClick={null} />
      </i>
      {shown}
    </span>
  );
}
