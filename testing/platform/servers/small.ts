/*
 * Builds independent sets of routes for the platform's lesser servers, each from a function that
 * returns a list of endpoints. The reporting routes declare the shape of what they take, answer
 * with an empty object and keep nothing. The others read from the enterprise, the world or the
 * file store, return fixed pages, or draw a picture when asked. No handler here changes the
 * enterprise.
 */
import type { MainTabMenus } from '../../../shared/records';
import { on, page, Refusal, Reply } from '../endpoints';
import type { House } from '../house';
import { drawLandscape, drawPortrait } from '../pictures';
import type { Enterprise } from '../world';

/**
 * Labels the bytes as PNG without looking at them, so callers must pass a picture in that format.
 */
const png = (picture: Buffer) => new Reply(200, picture, { 'Content-Type': 'image/png' });

/** The main window's navigation tabs. */
export const distribution = () => [
  on(
    'GET /preference/pc-main-tab/latest',
    { who: 'member', query: { version: 'text?', clientId: 'text?' } },
    ({ enterprise }): { payload: MainTabMenus } => ({ payload: enterprise.tabs }),
  ),
];

/** Receives the client's statistics and error reports. */
export const statistics = () => [
  on(
    'POST /tessalyexception',
    { who: 'anybody', json: { userCode: 'text?', appVersion: 'text', deviceOS: 'text', errorData: 'list' } },
    () => ({}),
  ),
  on(
    'POST /clientpv',
    { who: 'anybody', json: { userContent: 'list', clientType: 'text', appVersion: 'text' } },
    () => ({}),
  ),
];

/** Takes what people think of the client. */
export const feedback = () => [
  on(
    'POST /analytics/RestFulServiceForQuon.ashx',
    {
      who: 'anybody',
      query: { resource: 'text', method: 'text' },
      multipart: {
        ...{ Contact: 'text', Content: 'text', UserName: 'text', Organization: 'text', UUID: 'text' },
        ...{ AppBaseID: 'text', AppVersion: 'text', System: 'text', SystemVersion: 'text' },
      },
    },
    () => ({}),
  ),
];

/** Finds an organisation's passport by its code. */
export const binding = ({ world, address }: House) => [
  on('GET /api/idm_info/get', { who: 'anybody', query: { code: 'text' } }, ({ query }) => {
    // The code has to match exactly, including upper and lower case.
    const enterprise = world.enterprises.find(({ code }) => code === query.code);
    if (!enterprise) throw new Refusal(404, `no organisation "${query.code}"`);
    return { n: enterprise.name, u: address('boundPassport'), mail: `@${enterprise.mailDomain}` };
  }),
];

/** Policy pages, and the pictures that the client's settings name. */
export const policy = () => [
  on('GET /resource/view/tessaly_v2_policy.html', { who: 'anybody' }, () =>
    page('隐私政策', '练习平台不收集任何信息。'),
  ),
  on('GET /resource/view/tessaly_v2_service.html', { who: 'anybody' }, () => page('服务协议', '仅供练习。')),
  on('GET /resource/view/tessaly_v2_service_en.html', { who: 'anybody' }, () =>
    page('Terms of service', 'For practice only.'),
  ),
  on('GET /pictures/{name}', { who: 'anybody' }, ({ path }) =>
    png(path.name === 'person.png' ? drawPortrait(path.name) : drawLandscape(path.name, 240, 240)),
  ),
];

/**
 * Gives the bots of the caller's enterprise, or undefined instead of an empty list when it has
 * none. The accept header must be exactly application/json, so a longer list that contains this
 * type is refused with 406 too.
 */
export const bot = () => [
  on('GET /', { who: 'member' }, ({ enterprise, headers }) => {
    if (headers.accept !== 'application/json') throw new Refusal(406, `accept is ${headers.accept}`);
    return enterprise.bots.length ? enterprise.bots : undefined;
  }),
];

/** Pictures of bots, and conversations' files at addresses that need no token. */
export const storage = ({ files }: House, enterprise: Enterprise) => [
  on('GET /res/stream/{avatar}', { who: 'anybody' }, ({ path }) => png(drawPortrait(path.avatar))),
  on('GET /chat/{channel}/{path}', { who: 'anybody' }, ({ path, headers }) => {
    // The route is open to anybody, so the enterprise comes from the argument that the list was
    // built with, not from a caller. An id that this enterprise lacks gives 404 before the file
    // store is asked.
    const channel = enterprise.channels.get(path.channel);
    if (!channel) throw new Refusal(404, `no conversation ${path.channel}`);
    return files.send(files.find(channel, path.path), headers);
  }),
];
