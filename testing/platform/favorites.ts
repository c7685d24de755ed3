/*
 * Puts sample entries into the favorites on people's desks in one enterprise: for the first person
 * single messages, merged ones and entries with odd sources, for the last person a long list of
 * texts. Both helpers end in the same push, which dates an entry back by its age in days. The
 * messages come from the conversations themselves, so those must be filled and settled before.
 */
import { quoted } from './contents';
import type { Writer } from './history';
import { type Channel, deskOf, type Enterprise, type Message, type Person, type World } from './world';

const DAY_MS = 86_400_000;
const KINDS = ['text/plain', 'text/markdown', 'media/image', 'media/video', 'file/regular-file', 'extended/links'];

/** Adds favorites: one of each kind for the first person, and almost as many as allowed for the last. */
export function addFavorites(
  { newId, now }: World,
  enterprise: Enterprise,
  { sceneOf }: Writer,
  { people, limit }: { people: Person[]; limit: number },
) {
  const keep = (person: Person, age: number, source: string, content: string, type = 'CHANNEL_MESSAGE') =>
    deskOf(enterprise, person).favorites.push({ id: newId('f'), type, source, content, time: now() - age * DAY_MS });
  const keepMessages = (person: Person, age: number, messages: Message[], channel: Pick<Channel, 'id' | 'name'>) => {
    const [first] = messages;
    // The scene has no other writers and is set at the time of the first message.
    const scene = sceneOf(first.channel, person, [], first.at);
    const isMerged = messages.length > 1;
    const content = {
      messageType: isMerged ? 'extended/complex-message' : first.type,
      singleMember: channel.name,
      channel: channel.id,
      messageList: messages.map(message => quoted(message, scene)),
    };
    // Several messages are addressed by time and id of the first one, a single message by its id
    // alone.
    const place = isMerged ? `${first.at}.${first.id}` : first.id;
    keep(person, age, `channel_message://${channel.id}/${place}`, JSON.stringify(content));
  };

  const [hero] = people;
  const channels = [...enterprise.channels.values()].filter(({ members }) => members.has(hero.id));
  // Messages for chosen readers and recalled ones are left out.
  const readable = channels.flatMap(({ messages }) => messages).filter(one => !one.readers && !one.isRecalled);
  for (const [age, type] of KINDS.entries()) {
    const found = readable.find(one => one.type === type);
    if (found) keepMessages(hero, age, [found], found.channel);
  }
  for (const [index, type] of ['DIRECT', 'GROUP', 'CAST'].entries()) {
    const channel = channels.find(one => one.type === type && one.messages.length > 5);
    // Gives 4, 5 and 4 messages at ages of 10, 11 and 12 days.
    if (channel) keepMessages(hero, 10 + index, channel.messages.slice(0, 4 + (index % 2)), channel);
  }
  keepMessages(hero, 20, readable.slice(0, 1), { id: 'gone', name: '已解散的群' });
  keep(hero, 21, 'channel_message://gone/1', 'no JSON');
  keep(hero, 22, 'app://notes/7', JSON.stringify({ note: '来自别处' }), 'APP_NOTE');

  const collector = people.at(-1) ?? hero;
  // One less than the limit, so one more favorite still fits.
  const texts = readable.filter(({ type }) => type === 'text/plain').slice(0, limit - 1);
  for (const [index, text] of texts.entries()) keepMessages(collector, index, [text], text.channel);
}
