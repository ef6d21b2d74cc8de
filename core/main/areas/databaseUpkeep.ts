import { setTimeout as sleep } from 'node:timers/promises';
import { errorMessage } from '../../../common/errorMessage';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { DatabaseUpkeep } from '../../dao/DatabaseUpkeep';
import { readWriteMark } from '../../dao/readWriteMark';
import { getShell } from '../../shell';

/** Somebody who types saves about once a second. */
const QUIET_MS = 15_000;
/** After five minutes, and with the keyboard elsewhere, nobody is likely to miss the program for some seconds. */
const ROUNDS_ALONE = 20;
/** Long beside one step, so that requests come through. */
const PAUSE_MS = 50;

/** Tidies the database each time that something was written and then nothing for a while. */
export async function keepDatabaseTidy(manager: DatabaseManager): Promise<void> {
  const upkeep = new DatabaseUpkeep(manager);
  let [seen, tidied] = ['', ''];
  let quietRounds = 0;
  // A restore closes the database some time before the program starts anew.
  while (await staysOpen(manager, QUIET_MS)) {
    try {
      const before = seen;
      seen = readWriteMark(manager.getDatabase());
      if (seen !== before) quietRounds = 0;
      else if (quietRounds + 1 !== ROUNDS_ALONE || !hasKeyboard()) quietRounds++;
      const isAlone = quietRounds === ROUNDS_ALONE;
      if (quietRounds === 0 || (seen === tidied && !isAlone)) continue;
      tidied = seen; // also when it fails: on a damaged file it would fail each time
      tidied = await tidy(manager, upkeep, isAlone);
      seen = tidied;
    } catch (error) {
      console.error('数据库整理失败:', errorMessage(error));
    }
  }
}

function hasKeyboard(): boolean {
  return getShell()
    .windows.getAll()
    .some((window) => window.isFocused());
}

/** Answers the mark of the tidy database. Nothing when somebody came in between. */
async function tidy(manager: DatabaseManager, upkeep: DatabaseUpkeep, isAlone: boolean): Promise<string> {
  while (await manager.whenWritable(() => upkeep.step(isAlone))) {
    const mark = readWriteMark(manager.getDatabase());
    if (!(await staysOpen(manager, PAUSE_MS)) || readWriteMark(manager.getDatabase()) !== mark) return '';
  }
  return upkeep.finish() ? readWriteMark(manager.getDatabase()) : '';
}

/** Whether the database is still open after that time. The wait keeps no program from ending. */
async function staysOpen(manager: DatabaseManager, duration: number): Promise<boolean> {
  await sleep(duration, undefined, { ref: false });
  return manager.getInfo() !== null;
}
