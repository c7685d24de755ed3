/*
 * Answers the cloud drive's calls: managing volumes, reading and changing their files, uploads and
 * downloads, and the members of volumes and groups. Handlers look up the volume for the asking
 * person first, then let the drive object do the work, and turn entries into plain objects for the
 * answer. Changes to a volume itself or its membership also need its owner. An upload takes two
 * calls: a grant with a callback address, and the callback, which adds the finished file to the
 * volume.
 */
import type { Entry, Volume, VolumeGroup } from '../drive';
import { on, Refusal } from '../endpoints';
import { uploaded } from '../files';
import type { House } from '../house';
import type { Person } from '../world';

/**
 * Pairs of paths as drive.transfer takes them; for transfers between volumes, "from" lies in the
 * first and "to" in the second.
 */
type Moves = { from: string; to: string }[];

/**
 * A volume's name and owner are those of its root folder. The used size is passed in because it is
 * computed from the content, and the members are spread into a list because a Set would turn into
 * {} in JSON.
 */
const describeVolume = ({ id, type, total, root, members, createdAt, changedAt }: Volume, used: number) => ({
  id,
  name: root.name,
  type,
  quota: { used, total },
  owner: root.owner,
  members: [...members],
  creationDate: createdAt,
  lastUpdate: changedAt,
});
const describeGroup = ({ id, name, privilege, members }: VolumeGroup) => ({
  id,
  name,
  privilege,
  members: [...members],
});

/** The cloud drive: volumes, their content, and permissions. */
export const drive = ({ drive, files, conversations, address }: House) => {
  /** `groups` has the groups that the reader is in, because clients use the highest of these privileges. */
  const describe = (entry: Entry, volume: Volume, { id }: Person) => ({
    id: entry.id,
    name: entry.name,
    type: entry.children ? 'directory' : 'regular',
    format: entry.file?.type ?? '',
    size: entry.isImported ? String(entry.file?.size) : (entry.file?.size ?? 0),
    owner: entry.owner,
    ownerPrivilege: entry.ownerPrivilege,
    othersPrivilege: entry.othersPrivilege,
    groups: Object.fromEntries(
      volume.groups.flatMap(group =>
        group.members.has(id) && group.id in entry.groups ? [[group.id, entry.groups[group.id]]] : [],
      ),
    ),
    volume: volume.id,
    parent: entry.parent?.id,
    lastUpdate: entry.changedAt,
  });
  // Reads an entry that has to be a file. Folders have no file and are refused with a 400, so
  // callers get content that they can hand out.
  const fileAt = (volume: Volume, path: string, person: Person) => {
    const { file } = drive.read(volume, path, person);
    if (!file) throw new Refusal(400, `${path} is a folder`);
    return file;
  };

  return [
    on('GET /volume', { who: 'member' }, ({ enterprise, person }) =>
      drive.of(enterprise, person).map(volume => describeVolume(volume, drive.sizeOf(volume.root))),
    ),
    on('POST /volume/', { who: 'member', json: { name: 'text' } }, ({ enterprise, person, body }) =>
      describeVolume(drive.makeVolume(enterprise, 'public', person.id, body.name), 0),
    ),
    on('PUT /volume/{id}', { who: 'member', query: { name: 'text' } }, ({ enterprise, person, path, query }) => {
      const volume = drive.volume(enterprise, path.id, person);
      // Finding a volume is open to more people than changing it, so this check stands before the
      // rename.
      drive.mustOwn(volume, person);
      // describeVolume takes the name from the root, so this renames the volume.
      volume.root.name = query.name;
    }),
    on('DELETE /volume/{id}', { who: 'member' }, ({ enterprise, person, path }) => {
      const volume = drive.volume(enterprise, path.id, person);
      // Has to run before the removal, which takes the volume with its content.
      drive.mustOwn(volume, person);
      drive.removeVolume(enterprise, volume);
    }),

    on('GET /volume/{id}/file', { who: 'member', query: { path: 'text' } }, ({ enterprise, person, path, query }) => {
      const volume = drive.volume(enterprise, path.id, person);
      const entry = drive.read(volume, query.path, person);
      // Goes one level deep: the children are described without their own children, so clients ask
      // again for each folder they open.
      const children = [...(entry.children?.values() ?? [])].map(child => describe(child, volume, person));
      // For a file or an empty folder the length is 0, and spreading 0 adds nothing, so "children"
      // is left out. The type still tells the two apart.
      return { ...describe(entry, volume, person), ...(children.length && { children }) };
    }),
    on(
      'POST /volume/{id}/directory',
      { who: 'member', query: { path: 'text' } },
      ({ enterprise, person, path, query }) => {
        const volume = drive.volume(enterprise, path.id, person);
        // No file is passed here, unlike in the upload callback, which uses the same method.
        return describe(drive.add(volume, query.path, person), volume, person);
      },
    ),
    on(
      'PUT /volume/{id}/file/name',
      { who: 'member', query: { path: 'text', name: 'text' } },
      ({ enterprise, person, path, query }) =>
        drive.rename(drive.volume(enterprise, path.id, person), query.path, query.name, person),
    ),
    on('DELETE /volume/{id}/file', { who: 'member', json: 'list' }, ({ enterprise, person, path, body }) => {
      const paths = (body as { path: string }[]).map(entry => entry.path);
      drive.remove(drive.volume(enterprise, path.id, person), paths, person);
    }),
    ...(
      [
        ['PUT /volume/{id}/file/path', 'move'],
        ['POST /volume/{id}/file/duplication', 'copy'],
      ] as const
    ).map(([name, operation]) =>
      on(name, { who: 'member', json: 'list' }, ({ enterprise, person, path, body }) => {
        const volume = drive.volume(enterprise, path.id, person);
        // The same volume is both source and target, since these two calls stay within one volume.
        drive.transfer(operation, [volume, volume], body as Moves, person);
      }),
    ),
    on(
      'POST /volume/{id}/file/operation',
      { who: 'member', json: { targetVolume: 'text', operation: 'text', requests: 'list' } },
      ({ enterprise, person, path, body: { targetVolume, operation, requests } }) => {
        // After this check the operation is known to be one of the two words that transfer
        // accepts.
        if (operation !== 'move' && operation !== 'copy') throw new Refusal(400, `no operation "${operation}"`);
        // The order counts: source first, target second. Both are looked up for this person, so
        // either lookup can stop the transfer before anything moves.
        const volumes = [path.id, targetVolume].map(id => drive.volume(enterprise, id, person)) as [Volume, Volume];
        const moves = (requests as { source: string; destination: string }[]).map(({ source, destination }) => ({
          from: source,
          to: destination,
        }));
        drive.transfer(operation, volumes, moves, person);
      },
    ),
    on(
      'POST /volume/{id}/file/share/volume/{target}',
      { who: 'member', query: { path: 'text', to: 'text' } },
      ({ enterprise, person, path, query: { path: from, to } }) => {
        const volumes = [path.id, path.target].map(id => drive.volume(enterprise, id, person)) as [Volume, Volume];
        // Sharing into another volume copies, so the source keeps its file.
        drive.transfer('copy', volumes, [{ from, to }], person);
      },
    ),
    on(
      'POST /volume/{id}/file/share/channel/{channel}',
      { who: 'member', query: { path: 'text' } },
      ({ enterprise, person, path, query }) => {
        const file = fileAt(drive.volume(enterprise, path.id, person), query.path, person);
        // The conversation is found for the person before the file is kept for it; the answer is
        // the path under which it was kept.
        return { path: files.keep(conversations.find(enterprise, path.channel, person), file) };
      },
    ),

    on(
      'POST /volume/{id}/file/request',
      { who: 'member', query: { strategy: 'text?' }, json: { name: 'text', path: 'text', base: 'object?' } },
      ({ enterprise, person, path, body, base }) => {
        const volume = drive.volume(enterprise, path.id, person);
        // Asks before the upload is granted, so that a refusal comes before the client sends any
        // bytes.
        drive.mustTake(volume, body.path, person);
        const addresses = { url: address('objects'), callbackUrl: `${base}/file/uploaded` };
        // The time after the bar keeps uploads to one path apart when they start in different
        // milliseconds: "/a.txt" becomes "/a.txt|1700000000000". The callback cuts it off again,
        // so both places must agree on this form.
        return files.grantUpload(
          { volume: volume.id, name: body.name, path: `${body.path}|${Date.now()}` },
          body.base,
          addresses,
        );
      },
    ),
    on('POST /file/uploaded', { who: 'member', json: uploaded }, async ({ enterprise, person, body }) => {
      const volume = drive.volume(enterprise, body['x:volume'], person);
      // The entry is added only after this has succeeded; a failed upload leaves the volume as it
      // was.
      const { path, file } = await files.finishUpload(volume.id, body);
      // Only a bar with digits at the very end is cut: "/a|b.txt|1700000000000" becomes
      // "/a|b.txt".
      return describe(drive.add(volume, path.replace(/\|\d+$/, ''), person, file), volume, person);
    }),
    on(
      'GET /volume/{id}/file/request',
      { who: 'member', query: { strategy: 'text', path: 'text' } },
      ({ enterprise, person, path, query }) =>
        files.grantDownload(fileAt(drive.volume(enterprise, path.id, person), query.path, person), address('objects')),
    ),

    on('GET /group', { who: 'member', query: { volume: 'text' } }, ({ enterprise, person, query }) =>
      drive.volume(enterprise, query.volume, person).groups.map(describeGroup),
    ),
    on(
      'GET /volume/{id}/group',
      { who: 'member', query: { isMember: 'text' } },
      ({ enterprise, person, path, query }) =>
        drive
          .volume(enterprise, path.id, person)
          .groups.filter(({ members }) => query.isMember !== 'true' || members.has(person.id))
          .map(describeGroup),
    ),
    on('GET /group/{id}/member', { who: 'member' }, ({ enterprise, person, path }) => [
      ...drive.group(enterprise, path.id, person).group.members,
    ]),
    ...(['POST', 'DELETE'] as const).map(method =>
      on(
        `${method} /group/{id}/member`,
        { who: 'member', json: { members: 'ids' } },
        ({ enterprise, person, path, body }) => {
          const { volume, group } = drive.group(enterprise, path.id, person);
          drive.mustOwn(volume, person);
          // Members are kept as texts, and a Set doesn't match 12 with "12".
          const ids = body.members.map(String);
          const stranger = ids.find(id => !volume.members.has(id));
          // All ids are checked before the first change, for adding and removing alike, so one
          // stranger leaves the group untouched.
          if (stranger) throw new Refusal(400, `${stranger} is no member of the volume`);
          // The members are a Set, so adding someone twice or removing someone absent changes
          // nothing.
          for (const id of ids) group.members[method === 'POST' ? 'add' : 'delete'](id);
        },
      ),
    ),
    on(
      'POST /volume/{id}/member',
      { who: 'member', json: { defaultGroupSync: 'boolean', members: 'ids' } },
      ({ enterprise, person, path, body }) => {
        const volume = drive.volume(enterprise, path.id, person);
        drive.mustOwn(volume, person);
        // Runs for the whole list before the loop, so an unknown id stops the call with no one
        // added.
        conversations.mustKnow(enterprise, body.members.map(String));
        for (const id of body.members) volume.members.add(String(id));
      },
    ),
  ];
};
