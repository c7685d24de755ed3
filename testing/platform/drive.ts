/*
 * Keeps the volumes of each enterprise in memory, as trees of entries that are reached by walking
 * a path from the root. Changes made for a person first check privileges, and room where bytes are
 * added, and throw a `Refusal` with the HTTP status if something is missing. Callers get a volume
 * through `volume` or `group`, which check membership; the methods that take a path then check
 * only privileges. `make`, `makeVolume` and `removeVolume` check no rights at all.
 */
import { Refusal } from './endpoints';
import type { Enterprise, Person, StoredFile, World } from './world';

/**
 * Bits of a privilege, tested with `&`: 6 & 2 is 2 and allows writing, 4 & 2 is 0 and doesn't.
 */
const READ = 4;
const WRITE = 2;

export interface Volume {
  id: string;
  type: 'private' | 'public';
  /** In bytes. */
  total: number;
  /**
   * Its name and owner are also those of the volume.
   */
  root: Folder;
  /**
   * Ids of the people who can reach the volume at all. Being in one of its groups isn't enough.
   */
  members: Set<string>;
  groups: VolumeGroup[];
  createdAt: number;
  changedAt: number;
}

export interface VolumeGroup {
  id: string;
  name: string;
  /**
   * Copied into the root's `groups` when the volume is made. Checks read the entries' records, so
   * a change here alone has no effect.
   */
  privilege: number;
  members: Set<string>;
}

/** A file or folder. Privileges are sums of 4 for reading, 2 for writing and 1 for executing. */
export interface Entry {
  id: string;
  name: string;
  owner: string;
  ownerPrivilege: number;
  /**
   * Applies to people who are in none of the volume's groups.
   */
  othersPrivilege: number;
  /** By group. */
  groups: Record<string, number>;
  /**
   * Missing at the root of a volume.
   */
  parent?: Entry;
  changedAt: number;
  /**
   * Present on folders only, even empty ones. Each key has to equal the child's `name`, because
   * `take` deletes by name.
   */
  children?: Map<string, Entry>;
  file?: StoredFile;
  /** Imported from an older system, whose sizes are texts. */
  isImported?: boolean;
}

export type Folder = Entry & { children: Map<string, Entry> };
const isFolder = (entry: Entry): entry is Folder => !!entry.children;
/**
 * Nothing is cached: a folder's size is summed over its whole tree at each call.
 */
const sizeOf = ({ file, children }: Entry): number =>
  file?.size ?? [...(children?.values() ?? [])].reduce((sum, child) => sum + sizeOf(child), 0);

/**
 * Everything that people do on the drive, within their privileges. `fill` is called when an enterprise's drive is used
 * for the first time.
 */
export function makeDrive({ newId, now }: World, fill: (enterprise: Enterprise) => void) {
  const drives = new Map<Enterprise, Map<string, Volume>>();
  function volumesOf(enterprise: Enterprise) {
    let volumes = drives.get(enterprise);
    if (!volumes) {
      // Stored before `fill` runs, so that volumes made by `fill` find this map instead of
      // starting `fill` again without end.
      drives.set(enterprise, (volumes = new Map()));
      fill(enterprise);
    }
    return volumes;
  }

  function privilegeOn(
    { owner, ownerPrivilege, othersPrivilege, groups }: Entry,
    volume: Volume,
    { id }: { id: string },
  ) {
    // The owner's privilege decides alone, even if a group would grant more.
    if (owner === id) return ownerPrivilege;
    // A group without a record on the entry counts as 0, which still keeps `othersPrivilege` from
    // applying. The highest value wins and bits aren't combined: 4 and 2 give 4, so no writing.
    const own = volume.groups.flatMap(group => (group.members.has(id) ? (groups[group.id] ?? 0) : []));
    return own.length ? Math.max(...own) : othersPrivilege;
  }
  function must(right: number, entry: Entry, volume: Volume, person: Person) {
    if (!(privilegeOn(entry, volume, person) & right))
      throw new Refusal(403, `${person.name} may not ${right === READ ? 'read' : 'change'} "${entry.name}"`);
  }

  function find({ root }: Volume, path: string) {
    let entry: Entry = root;
    // Empty parts are dropped, so "" and "/" both mean the root, and "/a/" is "/a". Privileges of
    // the folders on the way aren't checked.
    for (const name of path.split('/').filter(Boolean)) {
      const child = entry.children?.get(name);
      if (!child) throw new Refusal(404, `nothing at ${path}`);
      entry = child;
    }
    return entry;
  }
  function findFolder(volume: Volume, path: string) {
    const entry = find(volume, path);
    if (!isFolder(entry)) throw new Refusal(400, `${path} is no folder`);
    return entry;
  }
  // "/a/x.txt" gives "/a" and "x.txt"; "/x.txt" gives "", which `find` takes for the root. The
  // path has to contain a slash.
  const split = (path: string) => {
    const end = path.lastIndexOf('/');
    return { folder: path.slice(0, end), name: path.slice(end + 1) };
  };

  /** Puts an entry into a folder. If the name exists, the new entry is called "name(2).txt". */
  function put(entry: Entry, folder: Folder, volume: Volume) {
    // Only the last dot starts the extension: a second "a.tar.gz" becomes "a.tar(2).gz". A leading
    // dot belongs to the base, so ".txt" becomes ".txt(2)". An empty name has no base and is
    // refused.
    const [, base, extension] = /^(.+?)(\.[^.]*)?$/.exec(entry.name) ?? [];
    if (!base || entry.name.includes('/')) throw new Refusal(400, `"${entry.name}" is no name`);
    for (let number = 2; folder.children.has(entry.name); number++) entry.name = `${base}(${number})${extension ?? ''}`;
    folder.children.set(entry.name, entry);
    entry.parent = folder;
    entry.changedAt = volume.changedAt = now();
    return entry;
  }
  // Has to run before the entry's name or parent changes, since both are needed to find it. Does
  // nothing for a root.
  const take = ({ name, parent }: Entry) => void parent?.children?.delete(name);

  function make(owner: string, name: string, folder: Folder, volume: Volume): Folder;
  function make(owner: string, name: string, folder: Folder, volume: Volume, file?: StoredFile): Entry;
  function make(owner: string, name: string, folder: Folder, volume: Volume, file?: StoredFile) {
    // A new entry inherits the folder's privileges. `groups` is the same object, not a copy, so
    // changing it in place affects both.
    const { othersPrivilege, groups } = folder;
    const entry: Entry = { id: newId('e'), name, owner, ownerPrivilege: 7, othersPrivilege, groups, changedAt: 0 };
    return put(Object.assign(entry, file ? { file } : { children: new Map() }), folder, volume);
  }
  // Gives the whole tree new ids and parents, but keeps owners and privileges and shares the
  // `StoredFile` objects.
  function copyOf(entry: Entry, parent?: Entry): Entry {
    const copy: Entry = { ...entry, id: newId('e'), parent };
    if (entry.children)
      copy.children = new Map([...entry.children].map(([name, child]) => [name, copyOf(child, copy)]));
    return copy;
  }
  function mustHaveRoom({ root, total }: Volume, size: number) {
    // Filling a volume to the last byte is allowed: with 7 of 10 used, 3 fit and 4 don't.
    if (sizeOf(root) + size > total) throw new Refusal(400, 'the volume is full', { error: 'quota exceeded' });
  }

  /** The folder for a new entry. Refuses if the person can't write there, or if there isn't enough room. */
  function mustTake(volume: Volume, path: string, person: Person, size = 1) {
    // Only the folder has to exist; the last part of the path is the name to be made. The default
    // size of 1 refuses a full volume when the real size isn't given.
    const folder = findFolder(volume, split(path).folder);
    must(WRITE, folder, volume, person);
    mustHaveRoom(volume, size);
    return folder;
  }

  return {
    sizeOf,
    make,
    mustTake,

    makeVolume(enterprise: Enterprise, type: Volume['type'], owner: string, name: string, total = 10 * 2 ** 30) {
      const groups =
        type === 'private'
          ? []
          : [
              { id: newId('g'), name: '管理', privilege: 7, members: new Set([owner]) },
              { id: newId('g'), name: '编辑', privilege: 6, members: new Set<string>() },
              { id: newId('g'), name: '查看', privilege: 4, members: new Set<string>() },
            ];
      const at = now();
      // Others get 0, so a member of a public volume who is in no group can't even read its root.
      const root: Folder = {
        ...{ id: newId('e'), name, owner, ownerPrivilege: 7, othersPrivilege: 0, changedAt: at, children: new Map() },
        groups: Object.fromEntries(groups.map(({ id, privilege }) => [id, privilege])),
      };
      const volume: Volume = {
        id: newId('v'),
        type,
        total,
        root,
        members: new Set([owner]),
        groups,
        createdAt: at,
        changedAt: at,
      };
      volumesOf(enterprise).set(volume.id, volume);
      return volume;
    },
    of: (enterprise: Enterprise, { id }: Person) =>
      [...volumesOf(enterprise).values()].filter(({ members }) => members.has(id)),
    volume(enterprise: Enterprise, id: string, person: Person) {
      const volume = volumesOf(enterprise).get(id);
      // A volume of other people gets the same 404 as one that doesn't exist.
      if (!volume?.members.has(person.id)) throw new Refusal(404, `no volume ${id} of ${person.name}`);
      return volume;
    },
    mustOwn(volume: Volume, person: Person) {
      if (volume.root.owner !== person.id) throw new Refusal(403, `${person.name} doesn't own "${volume.root.name}"`);
    },
    removeVolume: (enterprise: Enterprise, { id }: Volume) => void volumesOf(enterprise).delete(id),
    /** A permission group and its volume. */
    group(enterprise: Enterprise, id: string, person: Person) {
      // Needs `this`, so it has to be called as a method of the drive.
      for (const volume of this.of(enterprise, person)) {
        const group = volume.groups.find(one => one.id === id);
        if (group) return { volume, group };
      }
      throw new Refusal(404, `no group ${id}`);
    },

    read(volume: Volume, path: string, person: Person) {
      const entry = find(volume, path);
      must(READ, entry, volume, person);
      return entry;
    },
    add(volume: Volume, path: string, person: Person, file?: StoredFile) {
      // A folder counts as 0 bytes and can still be made in a volume that is exactly full.
      const folder = mustTake(volume, path, person, file?.size ?? 0);
      return make(person.id, split(path).name, folder, volume, file);
    },
    rename(volume: Volume, path: string, name: string, person: Person) {
      const entry = find(volume, path);
      if (!entry.parent) throw new Refusal(400, "the top of a volume can't be renamed so");
      // Renaming changes the parent's list of names, so the right to write is needed there and not
      // on the entry.
      must(WRITE, entry.parent, volume, person);
      // Taken out under its old name first; otherwise an entry that keeps its name would collide
      // with itself and become "name(2)".
      take(entry);
      entry.name = name;
      put(entry, entry.parent as Folder, volume);
    },
    remove(volume: Volume, paths: string[], person: Person) {
      // All paths are found and checked before anything is deleted, so a refusal leaves every
      // entry in place.
      const entries = paths.map(path => find(volume, path));
      for (const { parent = volume.root } of entries) must(WRITE, parent, volume, person);
      entries.forEach(take);
      volume.changedAt = now();
    },
    /** Moves or copies entries into folders, also to another volume. */
    transfer(
      operation: 'move' | 'copy',
      [source, target]: [Volume, Volume],
      requests: { from: string; to: string }[],
      person: Person,
    ) {
      // Paths are resolved before the first change, so a request can't refer to the result of an
      // earlier one in the same call.
      const found = requests.map(({ from, to }) => ({ entry: find(source, from), folder: findFolder(target, to) }));
      for (const { entry, folder } of found) {
        must(WRITE, folder, target, person);
        if (operation === 'move') must(WRITE, entry.parent ?? entry, source, person);
        else must(READ, entry, source, person);
        // Goes up from the target folder to its root. Moving "/b" into "/b/a" meets "/b" on the
        // way and is refused; it would otherwise hang below itself, cut off from the volume.
        for (let above: Entry | undefined = folder; above; above = above.parent)
          if (above === entry) throw new Refusal(400, `"${entry.name}" can't go into itself`);
        // A move within one volume adds no bytes and works even when it is full.
        if (operation === 'copy' || source !== target) mustHaveRoom(target, sizeOf(entry));
      }
      for (const { entry, folder } of found) {
        // Taken out before it is put back, so moving an entry into the folder where it already is
        // keeps its name, while a copy there becomes "name(2)".
        if (operation === 'move') take(entry);
        put(operation === 'move' ? entry : copyOf(entry), folder, target);
      }
    },
  };
}
export type Drive = ReturnType<typeof makeDrive>;
