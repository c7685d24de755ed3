/*
 * Answers the client's requests about settings, device registration, the directory, the app center
 * and versions. Handlers read and change shared enterprise, desk and device objects, so what one
 * route stores another returns, as with a person's chosen apps. The directory's user and
 * department routes give everything to a caller without an earlier query time, and otherwise just
 * the changes since then; the lastQueryTime of one answer serves as the time in the next request.
 * Registering a device can take several calls: load the form, have a code sent if the form needs
 * one, then register.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { appCenterOf } from '../appCenter';
import { on, Refusal, Reply } from '../endpoints';
import type { House } from '../house';
import { drawPortrait } from '../pictures';
import { deskOf, type Enterprise, type Org, type Position } from '../world';

/** Faults of the pictures of a few people, whose ids have this remainder when divided by 60. */
const TROUBLES: Record<number, 'slow' | 'fails once' | 'has no type'> = {
  21: 'slow',
  22: 'fails once',
  23: 'has no type',
};

/** The ids of a department and all above it, the company first. */
function pathOf({ orgs }: Enterprise, orgId: string) {
  const path: string[] = [];
  // Climbs from the department to the top and puts each parent in front. The climb ends at the
  // first id that isn't in orgs, so an unknown department gives an empty path. Parents must not
  // form a circle, or the loop wouldn't end.
  for (let org = orgs.get(orgId); org; org = orgs.get(org.parentId)) path.unshift(org.id);
  return path;
}
function describeUser(enterprise: Enterprise, position: Position) {
  const { person, orgId, office, tel, sortOrder, joinTime } = position;
  // Takes the first four ids of the path. For department 9 within 5 within company 1 the path is
  // 1, 5, 9, so company_id is 1, first_org 5, second_org 9 and third_org undefined. Deeper levels
  // are dropped, but parent_id still names the department itself.
  const [company_id, first_org, second_org, third_org] = pathOf(enterprise, orgId);
  return {
    id: Number(person.id),
    real_name: person.name,
    name_global: person.nameGlobal,
    code: person.code,
    pinyin: person.pinyin,
    parent_id: orgId,
    mobile: person.phone,
    email: person.mail,
    tel,
    office,
    has_head: Number(person.picture !== ''),
    sort_order: sortOrder,
    join_time: joinTime,
    company_id,
    first_org,
    second_org,
    third_org,
  };
}
const describeOrg = ({ id, name, nameGlobal, level, pinyin, parentId, sortOrder }: Org) => ({
  id,
  name,
  name_global: nameGlobal,
  org_type: level ? 1 : 0,
  pinyin,
  parent_id: parentId,
  sort_order: sortOrder,
});

/**
 * A missing, null or zero time gives a falsy result, which the users and orgs routes take as a
 * request for the full list. A time sent as text is converted, so "1000" counts as 1000.
 */
const sinceOf = (body: { lastQueryTime?: string | number }) => body.lastQueryTime && Number(body.lastQueryTime);
/**
 * The comparison is strict: with since at 1000, an entry from 1000 is left out and one from 1001
 * is returned.
 */
const goneSince = (gone: Map<string, number>, since: number) =>
  [...gone].flatMap(([id, at]) => (at > since ? [id] : []));

/** Mobility management: settings, devices, the directory, the app center, versions. */
export const tilo = (house: House) => {
  const { accounts, devices, world } = house;
  /** People whose picture was refused once. */
  const asked = new Set<string>();
  return [
    on('GET /api/sys/v3.0/config/clientConfig', { who: 'member' }, ({ enterprise }) => enterprise.clientConfig),
    on(
      'POST /api/sys/v6.0/config/Check',
      { who: 'member', json: { os: 'text', appId: 'text', appVersion: 'text', ClientConfigVersions: 'object' } },
      () => ({ needUpdate: false }),
    ),
    on('GET /api/sys/v3.0/user/sign_out', { who: 'leaver' }, () => ({})),

    on(
      'POST /api/mdm/v3.0/mdm/check_state',
      {
        who: 'member',
        hasLanguage: true,
        json: { user_code: 'id', udid: 'text', tenant_id: 'id', mdm_user_auth_type: 'text' },
      },
      ({ headers, person, enterprise, body }) => {
        if (headers['x-device-id'] !== body.udid) throw new Refusal(400, 'X-Device-ID is missing or another device');
        // Both ids may arrive as numbers, so they become texts first; strict equality would
        // otherwise refuse a correct number.
        if (String(body.user_code) !== person.id || String(body.tenant_id) !== enterprise.id)
          throw new Refusal(400, "user_code or tenant_id isn't the caller's");
        return { state: devices.stateOf(person, body.udid) };
      },
    ),
    on('POST /app/mdm/v3.0/loadForRegisterData', { who: 'member' }, ({ person }) => {
      // Only devices with state 1 are listed and counted for the choice of view. With a limit of
      // 3, two of them still bring the form, and three bring the unbind view. The device_id below
      // is just a place in this list and shifts when an earlier device goes, so unbinding works by
      // udid.
      const registered = [...devices.of(person).values()].filter(({ state }) => state === 1);
      return {
        render_view: registered.length < devices.rules.limit ? devices.rules.form : 'mdm/unbind',
        required_field: 'device_name',
        device_name: '',
        mobile: person.phone,
        email: person.mail,
        user_code: person.id,
        totalLimit: devices.rules.limit,
        devices: registered.map(({ udid, name, createdAt }, index) => ({
          device_id: String(index + 1),
          device_name: name,
          create_time: new Date(createdAt).toISOString().slice(0, 19).replace('T', ' '),
          udid,
        })),
      };
    }),
    on(
      'POST /api/mdm/v3.0/mdm/sendRegisterMsg',
      { who: 'member', form: { tenant_id: 'text', type: 'text' } },
      ({ person, body }) => {
        if (!['sms', 'email'].includes(body.type)) throw new Refusal(400, `can't send by "${body.type}"`);
        accounts.sendCode(person);
        return { errCode: 0 };
      },
    ),
    on(
      'POST /api/mdm/v3.0/mdm/device_register',
      {
        who: 'member',
        json: {
          device_name: 'text',
          udid: 'text',
          tenant_id: 'id',
          device_type: 'number',
          device_model: 'text',
          os: 'text',
          os_version: 'text',
          verify_code: 'text?',
        },
      },
      ({ person, body }) => {
        const { form, limit, isReviewed } = devices.rules;
        // The form mdm/register needs no code; with another form the code is compared with the one
        // held for the person's phone. A wrong code is answered with an error text in an ordinary
        // reply, not with a Refusal.
        if (form !== 'mdm/register' && body.verify_code !== accounts.codeFor(person.phone))
          return { error: '验证码错误' };
        if (devices.of(person).size >= limit) return { error: '设备数量已达上限' };
        // A device stored with state 3 isn't among those that loadForRegisterData lists as
        // registered; state 1 is.
        const state = isReviewed ? 3 : 1;
        devices.set(person, body.udid, state, body.device_name);
        return { state };
      },
    ),
    on('POST /api/mdm/v3.0/device/unbind', { who: 'member', json: { udid: 'text' } }, ({ person, body }) =>
      devices.of(person).delete(body.udid) ? { errCode: 0 } : { errCode: 1, message: 'unknown device' },
    ),

    on(
      'POST /api/sys/v3.0/contacts/users',
      { who: 'member', json: { lastQueryTime: 'id?' } },
      ({ enterprise, body }) => {
        const lastQueryTime = world.now();
        const since = sinceOf(body);
        const positions = [...enterprise.positions.values()];
        // The full answer has users, while the later one has changed and deleted instead, so
        // callers must expect two forms.
        if (!since) return { users: positions.map(one => describeUser(enterprise, one)), lastQueryTime };
        return {
          changed: positions.filter(one => one.changedAt > since).map(one => describeUser(enterprise, one)),
          deleted: goneSince(enterprise.gone.people, since),
          lastQueryTime,
        };
      },
    ),
    on(
      'POST /api/sys/v3.0/contacts/orgs',
      { who: 'member', json: { lastQueryTime: 'id?' } },
      ({ enterprise, body }) => {
        const lastQueryTime = world.now();
        const since = sinceOf(body);
        const orgs = [...enterprise.orgs.values()];
        const rootID = enterprise.rootId;
        if (!since) return { orgs: orgs.map(describeOrg), lastQueryTime, rootID };
        return {
          changed: orgs.filter(({ changedAt }) => changedAt > since).map(describeOrg),
          deleted: goneSince(enterprise.gone.orgs, since),
          lastQueryTime,
          rootID,
        };
      },
    ),
    on('POST /api/sys/v3.0/contacts/userMultiOrgs', { who: 'member', json: {} }, ({ enterprise }) =>
      [...enterprise.positions.values()].flatMap(({ person, orgId, otherOrgIds, office }) =>
        // People with two further departments are also listed in their main one.
        (otherOrgIds.length > 1 ? [orgId, ...otherOrgIds] : otherOrgIds).map(org_id => ({
          norvale_id: Number(person.id),
          org_id,
          entry_time: 0,
          separation_time: 0,
          subsidiary_org: '0',
          office_type: office,
          office_name: org_id === orgId ? '' : '兼任',
          is_main: org_id === orgId ? '1' : '0',
          visible: 1,
        })),
      ),
    ),
    on(
      'POST /api/sys/v3.0/contacts/userRulesOrgs',
      { who: 'member', json: { lastQueryTime: 'id?' } },
      ({ enterprise, body }) => {
        // Takes changedAt out so that it isn't sent with the rule. For a rule with changedAt 0, a
        // query without a time compares 0 >= 0 and gets updateFlag 1; a later one with time 1000
        // gets 0.
        const { changedAt, ...rule } = enterprise.visibility;
        return { ...rule, updateFlag: Number(changedAt >= (sinceOf(body) || 0)), lastQueryTime: world.now() };
      },
    ),

    on('GET /api/sys/v6.0/config/array', { who: 'member', query: { key: 'any' } }, ({ enterprise, person, query }) => {
      // The desk's value follows the spread, so the person's own choice wins over an enterprise
      // setting of the same name.
      const values: Record<string, unknown> = {
        ...enterprise.config,
        DeskSelectedFunctions: deskOf(enterprise, person).commonApps,
      };
      // Flattening treats a single key and a list of keys alike. Keys without a value are left
      // out, so the answer can be shorter than the request.
      return [query.key].flat().flatMap(key => {
        const value = values[String(key)];
        return value === undefined ? [] : [{ key, value }];
      });
    }),
    on(
      'POST /api/sys/v6.0/config/DeskSelectedFunctions',
      { who: 'member', hasLanguage: true, json: 'list' },
      ({ enterprise, person, body }) => {
        // Replaces the whole list; config/array returns the new one under the key
        // DeskSelectedFunctions.
        deskOf(enterprise, person).commonApps = body;
        return {};
      },
    ),
    on('GET /api/sys/v3.0/userprofile/detail', { who: 'member' }, ({ enterprise, person }) => {
      const position = enterprise.positions.get(person.id);
      return { orgId: position?.orgId, joinTime: position?.joinTime, display: { showModifyPsd: 1 } };
    }),
    on('GET /api/sys/v3.0/organization/detail', { who: 'member', query: { id: 'text' } }, ({ enterprise, query }) => {
      const org = enterprise.orgs.get(query.id);
      if (!org) throw new Refusal(404, `no department ${query.id}`);
      return describeOrg(org);
    }),

    on(
      'POST /api/mam/v3.1/quon_app/appCenterList',
      { who: 'member', hasLanguage: true, query: { version: 'text' } },
      ({ enterprise, headers }) =>
        appCenterOf(enterprise, house.address('apps'), headers['accept-language']?.startsWith('en')),
    ),
    on(
      'GET /api/mam/v3.0/vexo_sso/app_uri',
      { who: 'member', hasLanguage: true, query: { id: 'text' } },
      ({ enterprise, person, query }) => {
        const { categories } = appCenterOf(enterprise, house.address('apps'));
        // Searches the categories of the app center, so an app that is in none of them gives 404.
        const app = categories.flatMap(({ appList }) => appList).find(({ id }) => id === query.id);
        if (!app) throw new Refusal(404, `no app ${query.id}`);
        // The ticket is joined with "&", so the app's address must already contain a query.
        return { uri: `${app.uri}&ticket=${accounts.issueCode(person)}` };
      },
    ),

    on(
      'POST /api/sys/v3.0/upgrade/checkVersion',
      { who: 'anybody', hasLanguage: true, json: { clientType: 'text', clientVersion: 'text' } },
      ({ body }) =>
        (house.newVersion?.latestVersion === body.clientVersion ? undefined : house.newVersion) ?? { statusCode: 0 },
    ),
    on('GET /api/sys/v3.0/upgrade/checkExperiencePlanPC', { who: 'member' }, ({ enterprise, person }) => ({
      state: Number(deskOf(enterprise, person).triesNewVersions),
    })),
    on(
      'GET /api/sys/v3.0/upgrade/joinExperiencePlanPC',
      { who: 'member', query: { flag: 'text' } },
      ({ enterprise, person, query }) => {
        deskOf(enterprise, person).triesNewVersions = query.flag === '1';
        return { errCode: 0 };
      },
    ),
    on('POST /api/sys/v3.0/config/contactServiceConfig', { who: 'member', hasLanguage: true }, () =>
      CONTACT_US.map(([category_name, ...values]) => ({
        category_display: '1',
        category_name,
        category_value_str: '',
        category_value: values.map(value => {
          // Each value needs a label, then a colon and a space, then the content; without that
          // separator contact_value would be undefined and replace would throw. Headings have no
          // values and get an empty list.
          const [contact_name, contact_value] = value.split(': ');
          return { contact_name, contact_value: contact_value.replace('PICTURE', house.address('policy')) };
        }),
      })),
    ),

    on('GET /img/userhead/{id}', { who: 'anybody' }, async ({ path }) => {
      // The empty object makes an unknown id end like a person without a picture, in a plain 404.
      const { id, picture } = world.people.get(path.id) ?? {};
      if (!picture) return new Reply(404); // many people have no picture, so it isn't recorded as a refusal
      // The fault depends on the id alone, so it is repeatable: 81 leaves 21 and is slow, 82
      // leaves 22 and fails once, 84 leaves 24 and has no fault.
      const trouble = TROUBLES[Number(id) % 60];
      if (trouble === 'slow') await wait(3000);
      // The set holds pictures, not person ids, and lives as long as this list of routes. The
      // first request for a picture gets 503 and the next one succeeds; a person who gets a new
      // picture is refused once more.
      if (trouble === 'fails once' && !asked.has(picture)) {
        asked.add(picture);
        throw new Refusal(503, 'try again');
      }
      const type = trouble === 'has no type' ? 'application/octet-stream' : 'image/png';
      return new Reply(200, drawPortrait(picture), { 'Content-Type': type, 'Cache-Control': 'max-age=86400' });
    }),
  ];
};

/** Nine records: the first, fifth and eighth are headings, the seventh has pictures. */
const CONTACT_US = [
  ['服务'],
  ['现场服务', '前台: 1 号楼 101'],
  ['服务团队', '热线: 010-6000 0000'],
  ['交流群', '群号: 10086'],
  ['联系方式'],
  ['电话', '值班: 010-6000 0001', '夜间: 010-6000 0002'],
  ['公众号', '扫码关注: PICTURE/pictures/contact.png'],
  ['投诉'],
  ['投诉电话', '监督: 010-6000 0003'],
];
