export const DATABASE_ENTRY = 'zezar.db';
export const META_ENTRY = 'backup-meta.json';

/** The folders with the user's files. Nothing else of the user-data folder goes into an archive or comes out of one. */
export const DATA_DIRS = [
  { name: 'images', label: '图片' },
  { name: 'audio', label: '音频' },
  { name: 'attachments', label: '附件' },
  { name: 'wallpaper', label: '壁纸' },
] as const;

/** For the name of a file, in UTC: "2025-03-05T10-20-30-123Z". Such names sort by their time. */
export function formatFileTime(moment: number): string {
  return new Date(moment).toISOString().replace(/[:.]/g, '-');
}

/** The same to the second: "2025-03-05T10-20-30". */
export function formatFileSecond(moment: number): string {
  return formatFileTime(moment).slice(0, 19);
}
