import { createContext } from 'react';
import type { ChannelListItem, ChannelType } from '../../../shared/records';

type Kind = ChannelType | 'notice' | 'service';

/** Accounts that announce things, and those that one can write to, are of one type. */
export const kindOf = ({ type, serviceId }: ChannelListItem): Kind =>
  type !== 'CAST' ? type : serviceId ? 'service' : 'notice';

/** Whose messages stand around. */
export const ConversationKind = createContext<Kind | undefined>(undefined);
