import { detectDefaultLanguage } from '../../utils/defaultLanguage';

/** By the codes of the file system and of SQLite, or by the message. */
const CAUSES = [
  {
    codes: /^The browser \S.* does not start/,
    zh: '浏览器无法启动，可以改为安装 Google Chrome',
    en: 'the browser does not start; Google Chrome can be installed instead',
  },
  { codes: /ENOSPC|EDQUOT|SQLITE_FULL/, zh: '磁盘已满', en: 'the disk is full' },
  { codes: /EACCES|EPERM|EROFS|SQLITE_READONLY/, zh: '没有写入权限', en: 'writing there is not allowed' },
  { codes: /ENOTDIR|EEXIST/, zh: '该位置不是文件夹', en: 'a file stands in the place of a folder' },
  {
    codes: /SQLITE_NOTADB|SQLITE_CORRUPT/,
    zh: '数据库文件已损坏。运行 npm run repair-db 可以修复它，或找到完好的副本',
    en: 'the database file is damaged. Run npm run repair-db to mend it, or to find a sound copy',
  },
  {
    codes: /SQLITE_BUSY/,
    zh: '另一个程序正占用着数据库',
    en: 'another program has the database locked',
  },
  { codes: /SQLITE_CANTOPEN/, zh: '数据库文件无法打开', en: 'the database file cannot be opened' },
  {
    codes: /SQLITE_IOERR/,
    zh: '数据库无法读写，磁盘可能已满',
    en: 'the database cannot be read or written, perhaps because the disk is full',
  },
];

/** The one sentence with which a start ends that cannot go on. No setting can be read then: the system's language counts. */
export function describeFailedStart(error: unknown, folder: string): string {
  const [message = ''] = String(error instanceof Error ? error.message : error).split('\n');
  // Errors from the desktop thread have their code only in the message.
  const code = error instanceof Error && 'code' in error ? String(error.code) : message;
  const cause = CAUSES.find(({ codes }) => codes.test(code));
  return detectDefaultLanguage() === 'zh-CN'
    ? `Zezar 无法使用数据文件夹 ${folder} 启动：${cause?.zh ?? message}`
    : `Zezar cannot start with the data folder ${folder}: ${cause?.en ?? message}`;
}
