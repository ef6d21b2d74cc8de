import '../core/utils/ignoreLostOutput.mjs';
import { requireNode } from './prepare/requireNode.mjs';

requireNode();
develop();

/** `npm run dev`: the program as `npm start` runs it, but with pages that follow each change of their sources. */
async function develop() {
  const { core } = await import('./build/parts.mjs');
  const { endWithNpm } = await import('./endWithNpm.mjs');
  const { inProject } = await import('./paths.mjs');
  const { becomeProgram, prepareProgram } = await import('./program.mjs');
  endWithNpm();
  await prepareProgram([core]);

  const { createServer } = await import('vite');
  const server = await createServer({ configFile: inProject('vite.config.ts') });
  await server.listen();
  process.setSourceMapsEnabled(true);
  process.env.ZEZAR_ENV = 'development';
  await becomeProgram();
}
