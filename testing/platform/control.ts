import type { Account, QrState } from './accounts';
import type { Colleagues } from './colleagues';
import type { DeviceState } from './devices';
import type { Dispatcher, Fault } from './dispatcher';
import type { House } from './house';
import { badgesOf, deskOf, type Enterprise, findPerson } from './world';

type Content = { type: string } & Record<string, unknown>;

/**
 * What a test or a person may do to the platform from outside. Arguments and answers are plain JSON, so the same calls
 * work from another process. People are named by account name, phone, mail address or id, conversations and
 * enterprises by id; without one, the first enterprise is meant.
 */
export function makeControl(house: House, dispatcher: Dispatcher, colleagues: Colleagues) {
  const { world, accounts, clients, devices, conversations, groups } = house;

  const find = (who: string) => {
    const person = world.people.get(who) ?? findPerson(world, who);
    if (!person) throw new Error(`nobody is called "${who}"`);
    return person;
  };
  const findEnterprise = (id = world.enterprises[0].id) => {
    const enterprise = world.enterprises.find(one => one.id === id);
    if (!enterprise) throw new Error(`no enterprise ${id}`);
    return enterprise;
  };
  const findChannel = (id: string) => {
    for (const { channels } of world.enterprises) {
      const channel = channels.get(id);
      if (channel) return channel;
    }
    throw new Error(`no conversation ${id}`);
  };
  const findMessage = (id: string) => {
    for (const { messages } of world.enterprises) {
      const message = messages.get(id);
      if (message) return message;
    }
    throw new Error(`no message ${id}`);
  };
  const socketsOf = (who: string) => {
    const person = find(who);
    return clients.all().flatMap(client => (client.person === person && client.socket ? [client.socket] : []));
  };

  return {
    /** Makes an endpoint, or each of them ("*"), fail, wait or keep silent: misbehave('POST /client', { status: 401, times: 1 }). */
    misbehave: async (endpoint: string, fault: Fault) => dispatcher.misbehave(endpoint, fault),
    /** Ends all misbehaviour. */
    behave: async () => dispatcher.behave(),
    /** The calls that came in so far, those of one endpoint or all. */
    calls: async (endpoint?: string) =>
      dispatcher.records.filter(call => call.server !== 'control' && (!endpoint || call.endpoint === endpoint)),
    /** The colleagues who answer by themselves. */
    turnColleagues: async (isOn: boolean) => colleagues.turn(isOn),

    /** The code that went to a phone by SMS; null when none is valid. */
    smsCode: async (phone: string) => accounts.codeFor(phone) ?? null,
    /** Somebody scans the newest QR code and confirms, or lets it expire. */
    moveQrCode: async (state: QrState, who?: string) => {
      const qr = accounts.newestQrCode();
      if (!qr) throw new Error('no QR code was asked for');
      Object.assign(qr, { state, person: who ? find(who) : qr.person });
    },
    /** Locks or unlocks an account, lets its password expire, takes SMS codes from it. */
    setAccount: async (who: string, changes: Partial<Account>) => {
      Object.assign(accounts.list.get(find(who)) ?? {}, changes);
    },
    /** Access tokens given so far are refused from now on; refreshing goes on. */
    expireTokens: async () => accounts.expireTokens(),
    /** A person's tokens are refused for good, the refresh tokens too. */
    endSessions: async (who: string) => accounts.signOut(find(who)),
    /** The lifetime that new tokens are given. */
    setTokenLife: async (ms: number) => void (accounts.settings.tokenLifeMs = ms),
    setDeviceState: async (who: string, udid: string, state: DeviceState) => devices.set(find(who), udid, state),
    /** How devices are registered, and whose new ones have to be: anybody else's are usable at once. */
    setDeviceRules: async (rules: Partial<House['devices']['rules']>, mustRegister?: string[]) => {
      Object.assign(devices.rules, rules);
      if (mustRegister) devices.mustRegister = new Set(mustRegister.map(find));
    },

    /** Cuts a person's chat links without a word. */
    cutLink: async (who: string) => {
      for (const socket of socketsOf(who)) (socket.conn as unknown as { close(discard: boolean): void }).close(true);
    },
    /** Sends any event on a person's links: tellLink('lin.xia', 'status', { code: 401 }). */
    tellLink: async (who: string, event: string, ...data: unknown[]) => {
      for (const socket of socketsOf(who)) socket.emit(event, ...data);
    },
    /** Pushes to a person wait from now on, and come late, in their order, when released. */
    holdPushes: async (who: string) => clients.hold(find(who)),
    releasePushes: async (who: string) => clients.release(find(who)),
    /** Whether a sender sees the own message before or after the reply, or not at all. */
    setEcho: async (echo: typeof conversations.settings.echo) => void (conversations.settings.echo = echo),

    /** A person's conversations as the chat server lists them. */
    conversations: async (who: string, enterprise?: string) =>
      conversations
        .of(findEnterprise(enterprise), find(who))
        .map(channel => conversations.describe(channel, find(who))),
    /** Somebody writes a text, or any other message; `readers` alone see a whisper. Answers the message. */
    write: async (who: string, channel: string, message: string | Content, readers?: string[]) => {
      const content = typeof message === 'string' ? { type: 'text/plain', text: message, mentions: {} } : message;
      const written = conversations.write(findChannel(channel), find(who), content, readers);
      written.echo();
      return conversations.describeMessage(written.message);
    },
    recall: async (who: string, message: string) => conversations.recall(findMessage(message), find(who)),
    read: async (who: string, channel: string) => conversations.markRead(findChannel(channel), find(who)),
    /** Somebody joins a group by the QR code that a member shared. */
    join: async (who: string, channel: string, inviter: string) =>
      groups.join(findChannel(channel), find(who), find(inviter)),
    /** Pushes a message once more. */
    pushAgain: async (message: string) => {
      const found = findMessage(message);
      conversations.deliver(found, [...(found.readers ?? found.channel.members)]);
    },
    /** Somebody writes many messages, as fast as the members' clients take them; answers how long it took. */
    flood: async (who: string, channelId: string, count: number) => {
      const started = performance.now();
      const channel = findChannel(channelId);
      const from = find(who);
      for (let index = 1; index <= count; index++) {
        conversations.write(channel, from, { type: 'text/plain', text: `${index} / ${count}`, mentions: {} });
        if (index % 500 === 0) await clients.drain(channel.enterprise, channel.members);
      }
      await clients.drain(channel.enterprise, channel.members);
      return performance.now() - started;
    },

    /** Sets a person's unread count of an app. */
    setBadge: async (who: string, app: string, count: number, enterpriseId?: string) => {
      const enterprise = findEnterprise(enterpriseId);
      const person = find(who);
      const desk = deskOf(enterprise, person);
      desk.badges[app] = count;
      clients.push(enterprise, new Set([person.id]), 'put', '/unread-count', { content: badgesOf(desk) });
    },
    /** Changes people's places in the directory, or takes people out of it; the next sync brings it. */
    changeDirectory: async (
      changes: { office?: Record<string, string>; move?: Record<string, string>; remove?: string[] },
      enterpriseId?: string,
    ) => {
      const { positions, gone } = findEnterprise(enterpriseId);
      const change = (who: string, to: { office?: string; orgId?: string }) =>
        Object.assign(positions.get(find(who).id) ?? {}, to, { changedAt: world.now() });
      for (const [who, office] of Object.entries(changes.office ?? {})) change(who, { office });
      for (const [who, orgId] of Object.entries(changes.move ?? {})) change(who, { orgId });
      for (const who of changes.remove ?? []) {
        positions.delete(find(who).id);
        gone.people.set(find(who).id, world.now());
      }
    },
    /** Replaces parts of what an enterprise is set up with: switches, tabs, who sees whom. */
    setUp: async (
      {
        config,
        clientConfig,
        tabs,
        visibility,
      }: Partial<Pick<Enterprise, 'config' | 'clientConfig' | 'tabs' | 'visibility'>>,
      enterpriseId?: string,
    ) => {
      const enterprise = findEnterprise(enterpriseId);
      Object.assign(enterprise.config, config);
      if (clientConfig) enterprise.clientConfig = clientConfig;
      if (tabs) enterprise.tabs = tabs;
      if (visibility) enterprise.visibility = { ...visibility, changedAt: world.now() };
    },
    /** A newer version to offer to clients; without one they are up to date. */
    offerVersion: async (version?: House['newVersion']) => void (house.newVersion = version),
  };
}
export type Control = ReturnType<typeof makeControl>;
