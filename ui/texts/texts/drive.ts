/**
 * Holds the texts for the cloud drive: lists, files and folders, moving, downloading and shared
 * disks. None has a place for a value, so the 30 in `uploadCountLimit` is plain text and has to be
 * changed in both languages together with the limit it tells of. `nameInvalid` likewise only
 * describes the rule for names and checks nothing; its doubled backslash shows as a single one.
 * `createFolder` and `newFolder` are the same in Chinese but differ in the English capital, so
 * they can't be swapped freely. A word put in braces would be taken for a place and need a value.
 */
export const drive = {
  // Volumes and lists
  cloudDrive: { zh: '网盘', en: 'Cloud Drive' },
  privateVolume: { zh: '个人网盘', en: 'My Files' },
  publicVolume: { zh: '共享网盘', en: 'Team Files' },
  loading: { zh: '正在加载中，请稍候', en: 'Loading...' },
  loadFailedRetry: { zh: '加载失败，点击重试', en: 'Load failed, retry' },
  loadFailed: { zh: '抱歉，加载失败 :(', en: 'Sorry, Load Failed :(' },
  loadFilesFailed: { zh: '获取文件信息失败', en: 'Failed to load files' },
  creator: { zh: '创建者', en: 'Creator' },
  lastUpdatedTime: { zh: '更新时间', en: 'Last Update' },
  sortByName: { zh: '按名称排序', en: 'Sort by name' },
  sortByUpdate: { zh: '按更新时间排序', en: 'Sort by last update' },
  sortBySize: { zh: '按大小排序', en: 'Sort by size' },
  viewPermissionDenied: {
    zh: '抱歉，您没有查看此文件的权限',
    en: 'Sorry, you are not permitted to view this file',
  },

  // Files and folders
  uploadFile: { zh: '上传文件', en: 'Upload Files' },
  selectSingleFile: { zh: '请选择单个文件上传', en: 'Please select a single file to upload' },
  uploadCountLimit: { zh: '最多上传30个文件', en: 'Upload up to 30 files' },
  fileNameTooLong: { zh: '上传失败，文件名过长', en: 'Upload failed, file name too long' },
  createFolder: { zh: '新建文件夹', en: 'New Folder' },
  newFolder: { zh: '新建文件夹', en: 'New folder' },
  createFolderFailed: { zh: '文件夹创建失败', en: 'Create failed' },
  renameFailed: { zh: '名称修改失败', en: 'Rename failed' },
  nameRequired: { zh: '名称不能为空', en: 'Please enter a name' },
  nameInvalid: {
    zh: '名称不能以“.”开头，也不能包含以下字符：\\ / : * ? " < > | & #',
    en: 'A name cannot begin with "." or contain any of these characters: \\ / : * ? " < > | & #',
  },
  deleteConfirm: { zh: '确认删除', en: 'Confirm' },
  deleteConfirmQuestion: { zh: '您确认要删除选中项目吗？', en: 'Delete now?' },
  processing: { zh: '正在处理，请稍候', en: 'Processing, please wait...' },

  // Moving and copying
  moveTo: { zh: '移动到', en: 'Move to' },
  copyTo: { zh: '复制到', en: 'Copy to' },
  chooseTargetFolder: { zh: '请选择目标目录', en: 'Please select the target directory' },
  moveSucceeded: { zh: '文件移动成功', en: 'Move done' },
  moveFailed: { zh: '移动失败', en: 'Move failed' },
  cannotCopyToCurrentFolder: { zh: '不能复制到源文件所在目录', en: 'The file is already in the directory' },
  movePermissionDenied: {
    zh: '抱歉，您没有移动文件到此目录的权限',
    en: "Sorry, you don't have permission to move files to this directory",
  },
  copyPermissionDenied: {
    zh: '抱歉，您没有复制文件到此目录的权限',
    en: "Sorry, you don't have permission to copy files to this directory",
  },

  // Downloading
  storagePath: { zh: '文件存储路径', en: 'File storage path' },
  chooseStoragePath: { zh: '请选择存储路径', en: 'Please choose the directory to save files ' },
  sameAsStoragePath: {
    zh: '上述路径与设置中文件存储路径一致',
    en: 'The above path is consistent with the file storage path in the setting',
  },
  startDownload: { zh: '开始下载', en: 'Download started' },

  // Shared disks
  createSharedDisk: { zh: '新建共享网盘', en: 'Create Shared Disk' },
  diskSettings: { zh: '网盘设置', en: 'Disk Settings' },
  diskNameLabel: { zh: '网盘名称：', en: 'Disk Name:' },
  createDiskRemark: {
    zh: '默认权限：仅自己可见。可在“权限设置”中共享给他人',
    en: 'Default Permission: Only yourself. You can configure "Permission Settings" to share with others',
  },
  createDiskFailed: { zh: '网盘创建失败，请稍后再试', en: 'Create failed, please try again later' },
  deleteDiskFailed: { zh: '网盘删除失败，请稍后再试', en: 'Delete failed, please try again later' },
  permissionSettings: { zh: '权限设置', en: 'Permission Settings' },
  addMembers: { zh: '添加成员', en: 'Add Members' },
  deleteMembers: { zh: '删除成员', en: 'Delete Members' },
} as const;
