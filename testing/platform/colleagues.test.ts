/*
 * Checks the simulated colleagues in an invented organisation, without a server. Fake timers are
 * in place before anything is scheduled, so the test moves through the delays at once. The hero
 * writes, time advances, and the author of the last message shows whether somebody answered.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { makeClients } from './clients';
import { makeColleagues } from './colleagues';
import { makeConversations } from './conversations';
import { makeOrganisation } from './organisation';
import { makeRandom } from './random';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('colleagues read what a person writes and answer, unless they are turned off or it is not for them', () => {
  const random = makeRandom(7);
  const world = makeOrganisation(random, 60);
  const [enterprise] = world.enterprises;
  // The hero and the friend are passed as known people, which leaves the mate as the only one in
  // the group who may answer.
  const [hero, friend, mate] = [...world.people.values()];
  const clients = makeClients();
  const conversations = makeConversations(world, clients);
  const colleagues = makeColleagues({ world, clients, conversations }, [hero, friend], random);
  const channel = conversations.make(enterprise, 'GROUP', hero, [hero.id, friend.id, mate.id]);
  const heroWrites = (readers?: string[]) => {
    conversations.write(channel, hero, { type: 'text/plain', text: 'hello' }, readers);
    // Answers come within about five seconds, so six are enough. A recall would follow four
    // seconds after the answer, at 6.5 seconds or later.
    vi.advanceTimersByTime(6000);
    return channel.messages.at(-1)?.from;
  };

  expect(heroWrites()).toBe(hero.id);
  colleagues.turn(true);
  // The mate isn't among the readers, so nobody is left to answer.
  expect(heroWrites([hero.id, friend.id])).toBe(hero.id);
  expect(heroWrites()).toBe(mate.id);
  expect(conversations.unreadOf(channel, mate)).toBe(0);
  colleagues.turn(false);
  expect(heroWrites()).toBe(hero.id);

  // A service account answers for its staff, who read the question in their group.
  colleagues.turn(true);
  const [service] = enterprise.services;
  const staff = conversations.make(enterprise, 'GROUP', mate, [mate.id]);
  service.group = staff.id;
  const more = { name: service.botId, serviceId: service.id };
  const account = conversations.make(enterprise, 'CAST', hero, [hero.id], more);
  conversations.write(account, hero, { type: 'text/plain', text: 'help' });
  // The question is forwarded at once, but the service's answer takes two seconds.
  vi.advanceTimersByTime(3000);
  expect(account.messages.map(({ from }) => from)).toEqual([hero.id, service.botId]);
  expect(staff.messages[0].content.text).toContain('help');
});
