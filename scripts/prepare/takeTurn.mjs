import { setTimeout as sleep } from 'node:timers/promises';
import { lockFile } from '../../core/shell/desktop/program/instance/lockFile.mjs';
import { inProject, projectFolder } from '../paths.mjs';
import { giveUp } from './giveUp.mjs';

const RETRY_MS = 500;

/**
 * Waits until nobody else installs or builds in this folder: two at once destroy each other's files. The turn is an open
 * file and lasts until it is closed, here and in each child that has got it.
 */
export async function takeTurn() {
  for (let isFirstTry = true; ; isFirstTry = false) {
    const turn = await lockFile(inProject('.preparing')).catch(explainRefusal);
    if (turn !== undefined) return turn;
    if (isFirstTry) console.log('Another start is still installing or building here; waiting for it ...');
    await sleep(RETRY_MS);
  }
}

/**
 * @param {NodeJS.ErrnoException} error
 * @returns {never}
 */
function explainRefusal(error) {
  if (!['EACCES', 'EPERM', 'EROFS'].includes(error.code ?? '')) throw error;
  giveUp(
    `Zezar still has to install or build something in ${projectFolder}, and this user may not write there. Start it once as the user who owns the folder or installed it.`,
  );
}
