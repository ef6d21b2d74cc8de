/**
 * For what only the user can put right: says it in one sentence and ends the process.
 *
 * @param {string} message
 * @returns {never}
 */
export function giveUp(message) {
  console.error(message);
  process.exit(1);
}
