import { render } from '@testing-library/react';
import * as fc from 'fast-check';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { memoryPage } from '../../desktop/page/memory.fixture';
import { type ChannelListItem, type Message, readContent, toMessage } from '../../shared/records';
import { ChannelRow } from '../conversations/ChannelRow';
import { ComplexMessageWindow } from '../history';
import { FavoriteRow } from '../history/favorites/FavoriteRow';
import { MessageEntry } from '../history/MessageEntry';
import { MessageRow } from '../messages/pane/MessageRow';
import { extractMessageSummary, useQuoteLine } from '../services/messages';
import { setSession } from '../services/session';
import { RootStore } from '../store';
import { textLookups } from '../texts';
import { Surroundings } from '../widgets/Surroundings';

const names = (list: string) => fc.constantFrom(...list.split(/\s+/));
/** What nobody expects in a field, beside what is usual there. */
const odd = fc.oneof(
  fc.constantFrom<unknown>(null, true, 0, 42, -7, 1e308, '', ' ', 'hello', 'constructor', '__proto__', [], {}, [null]),
  fc.constantFrom<unknown>([[]], ['a'], [{}], [{ id: null }], { a: 1 }, { toString: 'x' }, '2027-01-02', '{"a":'),
  fc.constantFrom('half a character \ud83d'),
  fc.jsonValue({ maxDepth: 2 }),
);
const cardFields = names(
  `userId pointDate mode locations amPoint pmPoint nightPoint button taskEditable taskName taskContent startDate endDate
   responsiblePerson data taskdetail categoryName name descriptionList submitter startTime`,
);
const cardTypes = fc.oneof(names('daily supervise approve_universal_card checkin'), odd);
const detail = fc
  .tuple(cardTypes, fc.dictionary(cardFields, odd, { minKeys: 1, maxKeys: 8 }))
  .map(([type, fields]) => JSON.stringify({ categoryName: 'a', ...fields, type }));
const types = names(
  `text/plain text/markdown comment/text-plain media/image media/voice media/video file/regular-file extended/links
   extended/card extended/card extended/card extended/complex-message text/system txt_comment res_image`,
);
const fields = names(
  `text mentions name title subtitle category media url raw thumbnail preview message whispers messageType size duration
   messageList members extra cover fileName mid source uploadId`,
);
const events = names(
  `GROUP_CHAT_CREATE GROUP_CHAT_DISMISS GROUP_MEMBER_ADD GROUP_MEMBER_JOIN GROUP_MEMBER_REMOVE GROUP_MEMBER_QUIT
   GROUP_SLIENT_ON`,
);
const facts = fc.dictionary(names('fromName fromid fromUser members memberUsers inviter'), odd);
const content = fc
  .tuple(fc.dictionary(fields, odd, { maxKeys: 6 }), fc.option(detail, { nil: undefined }), events, facts)
  .map(([said, detail, text, extra]) => ({
    ...{ text, extra, name: 'a', title: 'a', media: 'a' },
    ...{ ...said, ...(detail && { detail }) },
  }));
const entries = fc.array(
  fc
    .tuple(
      types,
      content,
      fc.dictionary(names('sendUserId sendUserName sendTime tmpId display parentCid content'), odd),
    )
    .map(([type, content, facts]) => ({ ...content, ...facts, type })),
  { maxLength: 3 },
);
const message = fc.record(
  {
    id: fc.oneof(fc.constant('m1'), fc.constant('m1'), odd),
    channel: fc.constantFrom<unknown>('c1', 7),
    creationDate: fc.oneof(fc.constantFrom<unknown>(1, 2, '2027-01-01T08:00:00Z'), odd),
    type: fc.oneof(types, types, types, odd),
    from: fc.oneof(fc.constant({ user: 8 }), fc.dictionary(names('user userName enterprise'), odd), odd),
    content: fc.oneof(
      content,
      content,
      fc.tuple(content, entries).map(([said, messageList]) => ({ ...said, messageList })),
      odd,
    ),
    states: fc.oneof(fc.dictionary(names('sent delivered read'), odd), odd),
  },
  { requiredKeys: ['id', 'channel', 'creationDate', 'type', 'content'] },
);

/** Nothing where it isn't whole: such a message is reported and left out. */
function read(said: unknown): Message | undefined {
  try {
    return toMessage(said, 7);
  } catch {
    return undefined;
  }
}

const Quote = ({ message }: { message: Message }) => useQuoteLine(message);
function Everywhere({ message }: { message: Message }) {
  const { channel, type } = message;
  const favorite = { collectId: 'f1', collectTime: 1, channel, channelName: 'A' };
  return (
    <>
      <ChannelRow channel={{ id: channel, type: 'GROUP', title: 'A', msg: message } as ChannelListItem} />
      <MessageRow message={message} hasTime />
      <MessageEntry message={message} place="history" />
      <FavoriteRow favorite={{ ...favorite, messageType: type, messageList: [message] }} />
      <Quote message={message} />
      {type === 'extended/complex-message' && <ComplexMessageWindow input={message as never} />}
    </>
  );
}

test('whatever somebody sends is a message that every place can show, or none', async () => {
  setSession({ profile: { id: 7 }, currentEnterprise: '12' });
  memoryPage.answer('dbQuery', () => []);
  const faults = vi.spyOn(console, 'error').mockReturnValue();
  const show = (message?: Message) => (
    <Provider store={RootStore}>
      <Surroundings>{message && <Everywhere key={++count} message={message} />}</Surroundings>
    </Provider>
  );
  let count = 0;
  const { container, rerender } = render(show());
  await fc.assert(
    fc.property(message, fc.boolean(), (said, isStored) => {
      const taken = read(said);
      if (!taken) return;
      // An older version has stored it as it came.
      const whole = isStored ? { ...taken, ...readContent(taken.type, said.content) } : taken;
      for (const text of [whole.id, whole.type, whole.channel, whole.from.user]) expect(text).toBeTypeOf('string');
      expect(whole.creationDate).toBeGreaterThan(0);
      expect(extractMessageSummary(whole, textLookups['zh-CN'])).toBeTypeOf('string');
      rerender(show(whole));
      if (container.textContent?.includes('这条消息无法显示')) throw new Error(String(faults.mock.lastCall));
    }),
    { numRuns: 300 },
  );
});
