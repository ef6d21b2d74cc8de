import { existsSync, mkdirSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { formatFileTime } from '../../utils/time/fileTime';
import { hasColumn } from '../schema/columns';
import { checkIntegrity } from './checkIntegrity';
import { copyDatabase } from './copyDatabase';
import { copiesFolder, getStandardPath, removeCopy } from './databaseFiles';
import { fillCutEnd } from './fillCutEnd';
import { findSoundCopy } from './findSoundCopy';
import { openDatabase } from './openDatabase';
import { repairDatabase } from './repairDatabase';
import { rescueDatabase, withoutForeignSchema } from './rescueDatabase';
import type { Loss } from './takeOverRows';

// `npm run repair-db`: repairs a database that may be too damaged for the program to open it. The tables are left as
// they are, because the steps that prepare them can fail on the very damage.
const { values } = parseArgs({ options: { 'user-data-dir': { type: 'string' } } });
const folder = values['user-data-dir'];
const file = folder ? path.resolve(folder, 'database', 'zezar.db') : getStandardPath();
const backups = copiesFolder(file);

try {
  if (!existsSync(file)) throw new Error(`找不到数据库: ${file}`);
  console.log('正在修复数据库:', file);
  fillCutEnd(file);
  let db = openDatabase(file);
  try {
    db = await withoutForeignSchema(db).catch((error: unknown) => {
      console.error('无法检查数据库的结构:', errorMessage(error)); // damage can be in the way
      return db;
    });
    await repair(db);
  } finally {
    db.close();
  }
} catch (error) {
  console.error('数据库修复失败:', errorMessage(error));
  console.error(adviseCopy());
  process.exitCode = 1;
}

async function repair(db: Database): Promise<void> {
  const isDamaged = !checkIntegrity(db, 'quick_check').ok;
  // Before the first change: the search, which is made anew then, has words that can't be read elsewhere.
  const damaged = path.join(backups, `damaged-${formatFileTime(Date.now())}.db`);
  if (isDamaged) await copyTo(damaged, db);
  const { afterCheck } = await repairDatabase(db);
  if (!afterCheck.ok) {
    await rescue(damaged, db);
    return;
  }
  if (!hasColumn(db, 'notes', 'content')) throw new Error('文件里没有笔记'); // SQLite finds no damage in an empty one
  removeCopy(damaged);
  console.log('数据库已通过完整性检查。');
}

async function copyTo(copy: string, db: Database): Promise<void> {
  mkdirSync(backups, { recursive: true });
  await copyDatabase(db, copy);
}

async function rescue(damaged: string, db: Database): Promise<void> {
  console.log('正在逐表取出还能读取的内容……');
  const losses = await rescueDatabase(damaged, db);
  console.log('数据库已重建。损坏的数据库保存为', damaged);
  if (losses.length === 0) return;
  console.log(['没能完整取出：', ...losses.map(describeLoss)].join('\n'));
  const copy = findSoundCopy(backups);
  if (copy) console.log('缺少的内容可能还在最近一份完好的副本里:', copy);
}

function describeLoss({ table, missing, shortened }: Loss): string {
  const names: Readonly<Record<string, string>> = { notes: '笔记', todos: '待办', note_versions: '历史版本' };
  const parts = [
    missing > 0 ? `至少缺少 ${missing} 条` : '可能缺少一部分',
    ...(shortened > 0 ? [`${shortened} 条缺少标签等信息`] : []),
  ];
  return `- ${names[table] ?? table}：${parts.join('，')}`;
}

function adviseCopy(): string {
  const copy = findSoundCopy(backups);
  if (!copy) return `${backups} 里没有完好的数据库副本。如有备份文件，请在 Zezar 中用“从备份恢复”。`;
  const names = ['', '-wal', '-shm'].map((ending) => path.basename(file) + ending);
  return [
    `最近一份完好的副本是 ${copy}，可以这样换回它：`,
    '1. 退出 Zezar。',
    `2. 把 ${path.dirname(file)} 里的 ${names.join('、')} 移到别处保存（后两个可能不存在）。`,
    `3. 把副本复制为 ${file}，再启动 Zezar。`,
  ].join('\n');
}
