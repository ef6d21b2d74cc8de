import { stripVTControlCharacters } from 'node:util';

/** More failed files than this are no accident. */
const MOST = 2;

/**
 * The test files that get a second try, read from what a failed run printed. A real pointer can miss a window that
 * is still moving. The database's tests get none: there, failing once in a while is the very fault they look for.
 *
 * @param {string} output
 * @returns {string[]}
 */
export function filesToRepeat(output) {
  const text = stripVTControlCharacters(output);
  const hasEndedInOrder = /^ *Test Files /m.test(text) && !/Unhandled (Error|Rejection)/.test(text);
  const files = [...new Set(text.match(/(?<=^ *FAIL +)\S+\.test\.ts/gm))];
  const isAccident = files.length <= MOST && !files.some((file) => file.startsWith('tests/database/'));
  return hasEndedInOrder && isAccident ? files : [];
}
