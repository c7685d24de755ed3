import { useText } from '../../texts';

/** Stands for a message of a type that this version doesn't know, or that only phones can show. */
export const UnsupportedMessageCard = ({ isForPhones }: { isForPhones?: boolean }) => {
  const text = useText();
  return <div className="message-text">{isForPhones ? text('not_support_yet') : '未知类型消息'}</div>;
};
