import { ownTexts } from '../texts';

export const { useOwnText, storedOwnText } = ownTexts({
  back: { zh: '返回上一级', en: 'Back to the folder above' },
  view: { zh: '显示方式', en: 'View' },
  listView: { zh: '列表', en: 'List' },
  gridView: { zh: '图标', en: 'Icons' },
  more: { zh: '更多操作', en: 'More' },
  emptyFolder: {
    zh: '这个文件夹是空的，可以把文件拖到这里上传',
    en: 'This folder is empty. Drop files here to upload them',
  },
  noFiles: { zh: '这个文件夹是空的', en: 'This folder is empty' },
  noGroups: { zh: '这个网盘没有权限组', en: 'This disk has no permission groups' },
  noMembers: { zh: '这个权限组还没有成员', en: 'Nobody is in this group yet' },
  membersMissing: {
    zh: '暂时无法获取“{name}”的成员，也不会更改它',
    en: 'The members of “{name}” can’t be loaded now. The group stays as it is',
  },
  addingFailed: { zh: '成员添加失败', en: 'Members could not be added' },
  noRoom: {
    zh: '网盘空间不足：“{name}”大小为 {size}，仅剩 {room}',
    en: 'There is no room for “{name}” ({size}): {room} are left',
  },
  noDisks: { zh: '还没有共享网盘', en: 'There are no shared disks yet' },
});
