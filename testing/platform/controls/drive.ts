/*
 * Lists a person's drive volumes by the name of their root folder, and edits one volume on that
 * person's behalf.
 */
import type { DriveControl } from '../control';
import type { House } from '../house';
import type { Names } from './names';

export const driveControl = ({ drive, files }: House, { person, enterprise }: Names): DriveControl => ({
  volumes: async who => Object.fromEntries(drive.of(enterprise(), person(who)).map(({ id, root }) => [root.name, id])),
  // Applied in a fixed order: size, addition, renames, removal. One call can therefore rename what
  // it has just added.
  changeDrive: async (who, id, { add, rename = {}, remove, total }) => {
    const by = person(who);
    const volume = drive.volume(enterprise(), id, by);
    if (total !== undefined) volume.total = total;
    if (add?.endsWith('/')) drive.add(volume, add.slice(0, -1), by);
    else if (add) drive.add(volume, add, by, files.sample(add.replace(/.*\//, '')));
    for (const [path, name] of Object.entries(rename)) drive.rename(volume, path, name, by);
    if (remove) drive.remove(volume, [remove], by);
  },
});
