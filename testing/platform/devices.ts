import type { Person } from './world';

/** 0 not registered, 1 usable, 2 disabled, 3 in review, 4 rejected, 5 blacklisted. */
export type DeviceState = 0 | 1 | 2 | 3 | 4 | 5;

export interface Device {
  udid: string;
  name: string;
  createdAt: number;
  state: DeviceState;
}

/** The computers on which people sign in. */
export function makeDevices() {
  const devices = new Map<Person, Map<string, Device>>();
  const of = (person: Person) => {
    let own = devices.get(person);
    if (!own) devices.set(person, (own = new Map()));
    return own;
  };
  return {
    of,
    /** The people whose new devices have to be registered. Others can use theirs at once. */
    mustRegister: new Set<Person>(),
    rules: {
      /** How many devices a person may have. */
      limit: 3,
      /** The form by which a device is registered. Only "mdm/register" asks for no code. */
      form: 'mdm/register_sms' as 'mdm/register' | 'mdm/register_sms' | 'mdm/register_email',
      /** Whether an administrator has to approve registrations. */
      isReviewed: false,
    },
    stateOf(person: Person, udid: string): DeviceState {
      return of(person).get(udid)?.state ?? (this.mustRegister.has(person) ? 0 : 1);
    },
    set(person: Person, udid: string, state: DeviceState, name = udid) {
      of(person).set(udid, { name, createdAt: Date.now(), ...of(person).get(udid), udid, state });
    },
  };
}
export type Devices = ReturnType<typeof makeDevices>;
