/*
 * Changes the directory and people's pictures, stamping each affected position with the world's
 * clock so that the change can be told by its time.
 */
import type { PeopleControl } from '../control';
import type { House } from '../house';
import type { Position } from '../world';
import type { Names } from './names';

export function peopleControl({ world }: House, names: Names): PeopleControl {
  const { person } = names;
  return {
    changeDirectory: async (changes, enterprise) => {
      const { positions, gone } = names.enterprise(enterprise);
      // Somebody without a position in this enterprise is skipped quietly: the values land in an
      // object that is thrown away.
      const change = (who: string, to: Partial<Position>) =>
        Object.assign(positions.get(person(who).id) ?? {}, to, { changedAt: world.now() });
      for (const [who, office] of Object.entries(changes.office ?? {})) change(who, { office });
      for (const [who, orgId] of Object.entries(changes.move ?? {})) change(who, { orgId });
      // Removals come last, so a person both moved and removed ends up gone. The time of leaving
      // is kept in `gone`, because the position that held `changedAt` no longer exists.
      for (const who of changes.remove ?? []) {
        positions.delete(person(who).id);
        gone.people.set(person(who).id, world.now());
      }
    },
    changePicture: async who => {
      const found = person(who);
      found.picture = world.newId('picture');
      // The picture belongs to the person, so the position in each of their enterprises is marked
      // as changed.
      for (const { positions } of found.enterprises)
        Object.assign(positions.get(found.id) ?? {}, { changedAt: world.now() });
    },
  };
}
