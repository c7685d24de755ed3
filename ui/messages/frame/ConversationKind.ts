import { createContext } from 'react';
import type { ChannelListItem, ChannelType } from '../../../shared/records';

type Kind = ChannelType | 'notice' | 'service';

/** Splits the type "CAST" into accounts that only announce things, and those that one can write to. */
export const kindOf = ({ type, serviceId }: ChannelListItem): Kind =>
  type !== 'CAST' ? type : serviceId ? 'service' : 'notice';

/** The kind of conversation that the messages belong to. */
export const ConversationKind = createContext<Kind | undefined>(undefined);
