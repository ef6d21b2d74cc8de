export const DATABASE_ENTRY = 'zezar.db';
export const META_ENTRY = 'backup-meta.json';

/** The folders with the user's files. Nothing else of the user-data folder goes into an archive or comes out of one. */
export const DATA_DIRS = [
  { name: 'images', label: '图片' },
  { name: 'audio', label: '音频' },
  { name: 'attachments', label: '附件' },
  { name: 'wallpaper', label: '壁纸' },
] as const;
