import type { TransferFailure } from '../../shared/records';
import { ownTexts } from '../texts';

/** Why a transfer has ended, by its `error`. */
const failures: Record<TransferFailure, { zh: string; en: string }> = {
  gone: { zh: '文件不存在或已被删除', en: 'The file is no longer there' },
  changed: { zh: '文件在传输时被修改，请重试', en: 'The file was changed on its way. Please try again' },
  diskFull: { zh: '磁盘空间不足', en: 'The disk is full' },
  storageFull: { zh: '服务器存储空间已满', en: "The server's storage is full" },
  notAllowed: { zh: '没有权限读写该文件或目录', en: 'No permission to read the file or write into the folder' },
  nameTooLong: { zh: '上传失败，文件名过长', en: 'Upload failed, file name too long' },
  refused: { zh: '服务器拒绝了此文件', en: 'The server refuses the file' },
  unreachable: { zh: '网络中断，恢复后自动继续', en: 'No connection. It goes on once the network is back' },
};

export const { useOwnText, storedOwnText } = ownTexts({
  ...failures,
  department: { zh: '部门', en: 'Department' },
  renewalLate: {
    zh: '暂时无法更新登录状态，正在自动重试',
    en: "Your sign-in can't be renewed at the moment, trying again",
  },
});
