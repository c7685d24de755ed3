/*
 * Builds links that carry a chat target as JSON in Base64, percent-encoded because Base64 can
 * contain `+`, `/` and `=`. Each link starts from a private chat between the first two accounts
 * and overrides what differs.
 */
import type { Accounts } from './accounts';
import type { Enterprise } from './world';

/** Links by which other programs open a conversation, made for the first account, by what they lead to. */
export function appLinks(enterprise: Enterprise, { list }: Accounts) {
  const [hero, friend] = [...list.keys()];
  // Without such a group, `groupId` is undefined and JSON leaves it out of the link.
  const group = [...enterprise.channels.values()].find(({ type, members }) => type === 'GROUP' && members.has(hero.id));
  const link = (data: object) => {
    const own = { channelType: 'private', loginPhone: hero.phone, groupId: friend.phone, orgCode: enterprise.id };
    const params = Buffer.from(JSON.stringify({ mode: 'chat', data: { ...own, ...data } })).toString('base64');
    return `quoncloud://chat?params=${encodeURIComponent(params)}`;
  };
  return {
    'a colleague': link({}),
    'a group': link({ channelType: 'group', groupId: group?.id }),
    'another account': link({ loginPhone: friend.phone, groupId: hero.phone }),
    'another enterprise': link({ orgCode: '35' }),
    nobody: link({ groupId: '10000000000' }),
  };
}
