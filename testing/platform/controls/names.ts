/*
 * Resolves the short names and ids used by the control functions to objects of the world. Each
 * lookup reads the current world and throws when nothing matches, so callers needn't check for a
 * missing result.
 */
import type { Author } from '../conversations';
import type { House } from '../house';
import { type Enterprise, findPerson } from '../world';

/** Finds people, enterprises and conversations by what the control functions call them. */
export function makeNames({ world }: House) {
  // Searches enterprise by enterprise and returns the first hit, so callers pass a conversation or
  // message id without saying where it belongs.
  const anywhere = <Thing>(id: string, listOf: (enterprise: Enterprise) => Map<string, Thing>) => {
    for (const enterprise of world.enterprises) {
      const found = listOf(enterprise).get(id);
      if (found) return found;
    }
    throw new Error(`nothing has the id ${id}`);
  };
  const person = (who: string) => {
    // An id takes precedence; `findPerson` is asked only when no id matches.
    const found = world.people.get(who) ?? findPerson(world, who);
    if (!found) throw new Error(`nobody is called "${who}"`);
    return found;
  };
  return {
    person,
    /** Also finds bots. */
    author: (who: string): Author =>
      world.enterprises.flatMap(({ bots }) => bots).find(({ id }) => id === who) ?? person(who),
    // The default is worked out at each call, so leaving out the id means whichever enterprise is
    // first at that time.
    enterprise(id = world.enterprises[0].id) {
      const found = world.enterprises.find(one => one.id === id);
      if (!found) throw new Error(`no enterprise ${id}`);
      return found;
    },
    channel: (id: string) => anywhere(id, ({ channels }) => channels),
    message: (id: string) => anywhere(id, ({ messages }) => messages),
  };
}
export type Names = ReturnType<typeof makeNames>;
