import type { Message, MessageBus } from 'dbus-native';

export interface Address {
  destination: string;
  path: string;
  interface: string;
}
export interface Signal {
  interface: string;
  member: string;
}

const TIMEOUT_MS = 5000;
const SYSTEM_BUS = process.env.DBUS_SYSTEM_BUS_ADDRESS || 'unix:path=/var/run/dbus/system_bus_socket';

/** A message bus of the desktop. Without one every call fails, and no signal comes. */
export class Bus {
  readonly #connected: Promise<MessageBus>;
  readonly #listeners = new Set<(message: Message) => void>();

  constructor(kind: 'session' | 'system') {
    // Loaded here: the first window doesn't wait for it.
    this.#connected = import('dbus-native').then(({ createClient }) => {
      const bus = createClient({ plainValues: true, ...(kind === 'system' && { busAddress: SYSTEM_BUS }) });
      bus.connection.on('error', () => {});
      bus.connection.on('message', message => {
        for (const run of this.#listeners) run(message);
      });
      return bus;
    });
    this.#connected.catch(() => {});
  }

  async call<Answer>(address: Address, member: string, signature = '', ...body: unknown[]): Promise<Answer> {
    const bus = await this.#connected;
    return await bus.invoke<Answer>({ ...address, member, signature, body }, { timeout: TIMEOUT_MS });
  }
  /** Hears a signal from whoever sends it. */
  onSignal({ interface: name, member }: Signal, run: (body: unknown[], path: string) => void) {
    this.#listeners.add(message => {
      if (message.interface === name && message.member === member) run(message.body ?? [], message.path ?? '');
    });
    this.#connected.then(bus => bus.addMatch(`type='signal',interface='${name}',member='${member}'`)).catch(() => {});
  }
  /** The connection itself, for what offers an interface of its own. */
  get connection() {
    return this.#connected;
  }
  async close() {
    await this.#connected.then(bus => bus.connection.end()).catch(() => {});
  }
}
