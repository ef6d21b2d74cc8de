import '../core/utils/ignoreLostOutput.mjs';
import { requireNode } from './prepare/requireNode.mjs';

requireNode();
repairDatabase();

/** `npm run repair-db`: repairs the user's database, also one that the program can no longer open. */
async function repairDatabase() {
  const { core } = await import('./build/parts.mjs');
  const { inProject } = await import('./paths.mjs');
  const { prepareProgram } = await import('./program.mjs');
  await prepareProgram([core]);
  const { pathToFileURL } = await import('node:url');
  await import(pathToFileURL(inProject('dist-core', 'repair-database.js')).href);
}
