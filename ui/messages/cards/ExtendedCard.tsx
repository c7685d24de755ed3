import type { ComponentType } from 'react';
import type { Message } from '../../../shared/records';
import { ApprovalCard } from './ApprovalCard';
import type { CardProps } from './card';
import { type CardDetail, readCardDetail } from './cardDetail';
import { DailyReportCard } from './DailyReportCard';
import { SuperviseTaskCard } from './SuperviseTaskCard';
import { UnsupportedMessageCard } from './UnsupportedMessageCard';

export interface DetailCardProps {
  message: Message<'extended/card'>;
  detail: CardDetail;
}

const cards: Partial<Record<string, ComponentType<DetailCardProps>>> = {
  daily: DailyReportCard,
  supervise: SuperviseTaskCard,
  approve_universal_card: ApprovalCard,
  checkin: () => <UnsupportedMessageCard isForPhones />,
};

/** A report, a task or an approval of the company's apps. */
export function ExtendedCard({ message }: CardProps<'extended/card'>) {
  const detail = readCardDetail(message.content.detail);
  const Card = detail?.type && Object.hasOwn(cards, detail.type) ? cards[detail.type] : undefined;
  return detail && Card ? <Card message={message} detail={detail} /> : <UnsupportedMessageCard />;
}
