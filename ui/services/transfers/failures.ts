import type { AppLocale, TransferFailure } from '../../../shared/records';
import { storedLocale } from '../../texts';

const TEXTS: Record<TransferFailure, Record<AppLocale, string>> = {
  gone: { 'zh-CN': '文件不存在或已被删除', 'en-US': 'The file is no longer there' },
  changed: { 'zh-CN': '文件在传输时被修改，请重试', 'en-US': 'The file was changed on its way. Please try again' },
  diskFull: { 'zh-CN': '磁盘空间不足', 'en-US': 'The disk is full' },
  notAllowed: {
    'zh-CN': '没有权限读写该文件或目录',
    'en-US': 'No permission to read the file or write into the folder',
  },
  nameTooLong: { 'zh-CN': '上传失败，文件名过长', 'en-US': 'Upload failed, file name too long' },
  refused: { 'zh-CN': '服务器拒绝了此文件', 'en-US': 'The server refuses the file' },
  unreachable: { 'zh-CN': '网络中断，恢复后自动继续', 'en-US': 'No connection. It goes on once the network is back' },
};

/** Why a transfer has ended, by its `error`. */
export const failureText = (failure: TransferFailure = 'refused', locale = storedLocale()) => TEXTS[failure][locale];
