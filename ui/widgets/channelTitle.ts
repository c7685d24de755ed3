import { useCallback } from 'react';
import type { ChannelListItem } from '../../shared/records';
import { useLocale, useText } from '../texts';

type Titled = Partial<Pick<ChannelListItem, 'type' | 'title' | 'title_en' | 'name' | 'profile'>>;

/** What a conversation is called, the same in every list. */
export function useChannelTitles() {
  const text = useText();
  const isEnglish = useLocale() === 'en-US';
  return useCallback(
    ({ type, title, title_en, name, profile }: Titled) => {
      if (type === 'FILE_TRANSFER') return text('fileTransferAssistant');
      if (type === 'ServiceNumberList') return text('serviceChannel');
      const known = (type === 'DIRECT' && isEnglish && title_en) || title || name;
      return known || (profile?.isUnknown ? text('unknownUser') : '');
    },
    [text, isEnglish],
  );
}
export const useChannelTitle = (channel: Titled) => useChannelTitles()(channel);
