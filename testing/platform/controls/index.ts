/*
 * Assembles the single control object from the groups of functions in this folder, all working on
 * the same house. They share one set of name lookups, so a name or id means the same in each of
 * them. The groups are spread into one flat object, where a later function would replace an
 * earlier one of the same name.
 */
import type { Colleagues } from '../colleagues';
import type { Control } from '../control';
import type { Dispatcher } from '../dispatcher';
import type { Writer } from '../history';
import type { House } from '../house';
import { conversationControl } from './conversations';
import { driveControl } from './drive';
import { enterpriseControl } from './enterprises';
import { fileControl } from './files';
import { linkControl } from './link';
import { makeNames } from './names';
import { peopleControl } from './people';
import { signInControl } from './signIn';

/** The control functions; `control.ts` says what each does. */
export function makeControl(house: House, dispatcher: Dispatcher, colleagues: Colleagues, writer: Writer): Control {
  const names = makeNames(house);
  return {
    misbehave: async (endpoint, fault) => dispatcher.misbehave(endpoint, fault),
    // Ends the faults set on the dispatcher and also admits all clients again, so both kinds of
    // disturbance stop with one call.
    behave: async () => {
      dispatcher.behave();
      house.clients.admitAll();
    },
    // Leaves out calls to the control server itself, so a caller sees only the other traffic.
    // Without an endpoint, all of that is returned.
    calls: async endpoint =>
      dispatcher.records.filter(call => call.server !== 'control' && (!endpoint || call.endpoint === endpoint)),
    ...signInControl(house, names),
    ...linkControl(house, names),
    ...conversationControl(house, names, colleagues, writer),
    ...fileControl(house, names),
    ...driveControl(house, names),
    ...peopleControl(house, names),
    ...enterpriseControl(house, names),
  };
}
