/**
 * Simplified Chinese warnings about a damaged or replaced notes database and leftover old content;
 * {path}, {count} and {places} are slots that translations must keep.
 */
export const database = {
  damaged: '笔记数据库已损坏',
  damagedText:
    '有些内容可能看不到，或者无法保存。请退出 Zezar，运行 npm run repair-db：它会修复数据库，或取出还能读取的内容。',
  soundCopy: '最近一份完好的副本是：\n{path}',
  noCopy: '没有找到完好的副本。如有备份文件，也可以用“从备份恢复”。',
  replaced: '笔记数据库被换成了另一个文件',
  replacedText: 'Zezar 运行时，数据库文件被替换了，现在显示的是新文件的内容。原来的内容另存在：\n{path}',
  overwritten: '笔记数据库被换成了另一个文件',
  overwrittenText: '现在显示的是新文件的内容。原来的内容只在副本和备份里。',
  leftBehind: '旧版的内容没有全部带过来',
  leftBehindText: '有 {count} 项没能复制，仍在原处：\n{places}',
  read: '知道了',
};
