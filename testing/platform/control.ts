import type { QrState } from './accounts';
import type { DeviceState } from './devices';
import type { Dispatcher, Fault } from './dispatcher';
import type { House } from './house';

/**
 * What a test or a person may do to the platform from outside. Arguments and answers are plain JSON, so the same calls
 * work from another process. People are named by account name, phone, mail address or id.
 */
export function makeControl(house: House, dispatcher: Dispatcher) {
  const { world, accounts, clients, devices } = house;
  const find = (who: string) => {
    const person = world.people.get(who) ?? accounts.find(who)?.person;
    if (!person) throw new Error(`nobody is called "${who}"`);
    return person;
  };
  const socketsOf = (who: string) =>
    clients.all().flatMap(({ person, socket }) => (person === find(who) && socket ? [socket] : []));

  return {
    /** Makes an endpoint fail, wait or keep silent: misbehave('POST /client', { status: 401, times: 1 }). */
    misbehave: async (endpoint: string, fault: Fault) => dispatcher.misbehave(endpoint, fault),
    /** Ends all misbehaviour. */
    behave: async () => dispatcher.behave(),
    /** The calls that came in so far, those of one endpoint or all. */
    calls: async (endpoint?: string) =>
      dispatcher.records.filter(call => call.server !== 'control' && (!endpoint || call.endpoint === endpoint)),

    /** The code that went to a phone by SMS; null when none is valid. */
    smsCode: async (phone: string) => accounts.codeFor(phone) ?? null,
    /** Somebody scans the newest QR code and confirms, or lets it expire. */
    moveQrCode: async (state: QrState, who?: string) => {
      const qr = accounts.newestQrCode();
      if (!qr) throw new Error('no QR code was asked for');
      Object.assign(qr, { state, person: who ? find(who) : qr.person });
    },
    /** Access tokens given so far are refused; with `refreshToo` refreshing them fails as well. */
    expireTokens: async () => accounts.expireTokens(),
    setTokenLife: async (ms: number) => void (accounts.settings.tokenLifeMs = ms),
    setDeviceState: async (who: string, udid: string, state: DeviceState) => devices.set(find(who), udid, state),

    /** Cuts a person's chat links without a word. */
    cutLink: async (who: string) => {
      for (const socket of socketsOf(who)) (socket.conn as unknown as { close(discard: boolean): void }).close(true);
    },
    /** Sends any event on a person's links: tellLink('lin.xia', 'status', { code: 401 }). */
    tellLink: async (who: string, event: string, ...data: unknown[]) => {
      for (const socket of socketsOf(who)) socket.emit(event, ...data);
    },
  };
}
export type Control = ReturnType<typeof makeControl>;
