import type { ComponentType } from 'react';
import { type CardDetail, readCardDetail } from '../../services/messages';
import { ApprovalCard } from './ApprovalCard';
import type { CardProps } from './card';
import { DailyReportCard } from './DailyReportCard';
import { SuperviseTaskCard } from './SuperviseTaskCard';
import { UnsupportedMessageCard } from './UnsupportedMessageCard';

export interface DetailCardProps extends Pick<CardProps<'extended/card'>, 'message' | 'place'> {
  detail: CardDetail;
}

const cards: Partial<Record<string, ComponentType<DetailCardProps>>> = {
  daily: DailyReportCard,
  supervise: SuperviseTaskCard,
  approve_universal_card: ApprovalCard,
  checkin: () => <UnsupportedMessageCard isForPhones />,
};

/** A report, a task or an approval from one of the company's apps. */
export function ExtendedCard({ message, place }: CardProps<'extended/card'>) {
  const detail = readCardDetail(message.content.detail);
  const Card = detail?.type && Object.hasOwn(cards, detail.type) ? cards[detail.type] : undefined;
  return detail && Card ? (
    <Card message={message} place={place} detail={detail} />
  ) : (
    <UnsupportedMessageCard place={place} />
  );
}
