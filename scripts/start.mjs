import '../core/utils/ignoreLostOutput.mjs';
import { requireNode } from './prepare/requireNode.mjs';

requireNode();
start();

/** `npm start`: puts in place what is missing and runs the program. */
async function start() {
  const { endWithNpm } = await import('./endWithNpm.mjs');
  const { becomeProgram, prepareProgram } = await import('./program.mjs');
  endWithNpm();
  await prepareProgram();
  delete process.env.ZEZAR_ENV; // started like this it counts as packaged
  await becomeProgram();
}
