import type { ChannelListItem } from '../../../shared/records';
import { Toast } from '../../services/toast';
import { AppPicture } from '../../widgets/AppPicture';
import { ChannelAvatar } from '../../widgets/ChannelAvatar';
import { DeviceOnlineStatus } from '../../widgets/DeviceOnlineStatus';
import { EnterpriseSwitcher } from '../../widgets/EnterpriseSwitcher';
import { Face } from '../../widgets/Face';
import { GroupAvatar } from '../../widgets/GroupAvatar';
import { NavTabPicture } from '../../widgets/NavTabPicture';
import { UserWatermark } from '../../widgets/UserWatermark';

const picture = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 4"><rect width="4" height="4" fill="#7ab"/><circle cx="2" cy="2" r="1" fill="#fff"/></svg>')}`;
const people = [
  { id: '1', name: '张伟' },
  { id: '2', name: '王芳（财务部）12' },
  { id: '3', name: 'Lin Chen', picture },
  { id: '4', name: '欧阳娜娜' },
  { id: '5', name: 'Bo' },
  { id: '6', name: '李雷' },
];

localStorage.setItem('usernamezh', '张伟 Zhang Wei');

const frame = (size: number) => ({ width: size, height: size, borderRadius: 8, overflow: 'hidden' });

export const Faces = () => (
  <div className="row">
    {[...people, { id: '7', name: '', picture: undefined }].map(({ picture, ...person }) => (
      <div key={person.id} style={frame(40)}>
        <Face {...person} src={picture} />
      </div>
    ))}
  </div>
);

export const GroupAvatars = () => (
  <div className="row">
    {[undefined, [], ...[1, 2, 3, 4, 6].map(count => people.slice(0, count))].map(members => (
      <div key={members?.length ?? 'none'} style={frame(40)}>
        <GroupAvatar members={members} />
      </div>
    ))}
    <div style={frame(72)}>
      <GroupAvatar members={people} />
    </div>
  </div>
);

const channels = [
  { type: 'DIRECT', profile: { id: '1', name: '张伟' } },
  { type: 'GROUP', memberUsers: people.slice(0, 3) },
  { type: 'SERVICE', profile: { name: '请假助手' } },
  { type: 'CAST', serviceId: '1' },
  { type: 'FILE_TRANSFER' },
] as unknown as ChannelListItem[];

/** Conversations, light apps without an icon, and the navigation's tabs. */
export const ChannelAvatars = () => (
  <div className="row">
    {channels.map(channel => (
      <div key={channel.type} style={frame(40)}>
        <ChannelAvatar channel={channel} />
      </div>
    ))}
    <div style={frame(40)}>
      <AppPicture />
    </div>
    {[false, true].map(isSelected =>
      ['communicate', 'contact', 'application', 'drive', 'favorites', 'portal'].map(tab => (
        <div key={tab} style={{ width: 24, height: 24, color: isSelected ? 'var(--Ic08)' : 'var(--Ic04)' }}>
          <NavTabPicture uri={`native://${tab}`} isSelected={isSelected} />
        </div>
      )),
    )}
  </div>
);

export const DeviceOnlineStatuses = () => (
  <div className="row">
    {[
      [1, 1],
      [1, 0],
      [0, 1],
      [0, 0],
      [1, -1],
      [-1, 0],
    ].map(([pc, mobile]) => (
      <span key={`${pc}${mobile}`}>
        {people[0]?.name} <DeviceOnlineStatus pcDeviceStatus={pc} mobileDeviceStatus={mobile} />
      </span>
    ))}
  </div>
);

const enterprises = [
  '北辰科技',
  'Acme (North) 2',
  '华东（总部）',
  '云上设计有限公司',
  'Delta Logistics International Holding',
  'Zeta',
].map((name, id) => ({ id, name }));

export const EnterpriseTiles = () => (
  <div className="row">
    {(
      [
        [60, 1],
        [60, 6],
        [132, 3],
        [180, 6],
        [208, 6],
      ] as const
    ).map(([width, count]) => (
      <div key={`${width} ${count}`} style={{ width, padding: 6, background: 'var(--ground-bar)' }}>
        <EnterpriseSwitcher
          width={width}
          currentEnterprise={count - 1}
          enterprises={enterprises.slice(0, count)}
          didSelectedEnterprise={({ name }) => Toast.show(name)}
        />
      </div>
    ))}
  </div>
);

export const Watermarked = () => (
  <UserWatermark isDisplay style={{ width: 720, height: 160, background: 'var(--ground-list)' }}>
    <p style={{ padding: 16 }}>The words under it stay readable. 水印下面的文字依然清晰可读。</p>
  </UserWatermark>
);
