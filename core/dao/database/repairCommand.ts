import { existsSync } from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import { errorMessage } from '../../../common/errorMessage';
import { hasColumn } from '../schema/columns';
import { getStandardPath } from './databaseFiles';
import { findSoundCopy } from './findSoundCopy';
import { openDatabase } from './openDatabase';
import { repairDatabase } from './repairDatabase';

// `npm run repair-db`: repairs a database that may be too damaged for the program to open it. The tables are left as
// they are, because the steps that prepare them can fail on the very damage.
const { values } = parseArgs({ options: { 'user-data-dir': { type: 'string' } } });
const folder = values['user-data-dir'];
const file = folder ? path.resolve(folder, 'database', 'zezar.db') : getStandardPath();

try {
  if (!existsSync(file)) throw new Error(`找不到数据库: ${file}`);
  console.log('正在修复数据库:', file);
  const db = openDatabase(file);
  const { afterCheck } = await repairDatabase(db);
  const hasNotes = hasColumn(db, 'notes', 'content');
  db.close();
  if (!afterCheck.ok) throw new Error(afterCheck.error ?? afterCheck.details?.join('\n'));
  if (!hasNotes) throw new Error('文件里没有笔记'); // SQLite finds no damage in an empty one
  console.log('数据库已通过完整性检查。');
} catch (error) {
  console.error('数据库修复失败:', errorMessage(error));
  console.error(adviseCopy());
  process.exitCode = 1;
}

function adviseCopy(): string {
  const backups = path.join(path.dirname(file), 'backups');
  const copy = existsSync(backups) && findSoundCopy(backups);
  if (!copy) return `${backups} 里没有完好的数据库副本。如有备份文件，请在 Zezar 中用“从备份恢复”。`;
  const names = ['', '-wal', '-shm'].map((ending) => path.basename(file) + ending);
  return [
    `最近一份完好的副本是 ${copy}，可以这样换回它：`,
    '1. 退出 Zezar。',
    `2. 把 ${path.dirname(file)} 里的 ${names.join('、')} 移到别处保存（后两个可能不存在）。`,
    `3. 把副本复制为 ${file}，再启动 Zezar。`,
  ].join('\n');
}
