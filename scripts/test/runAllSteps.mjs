import { mkdtempSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { constants, tmpdir } from 'node:os';
import path from 'node:path';
import { filesToRepeat } from './filesToRepeat.mjs';
import { endAllSteps, runStep } from './runStep.mjs';

const tsc = 'node_modules/typescript/bin/tsc';
const biome = 'node_modules/@biomejs/biome/bin/biome';
const vitest = 'node_modules/vitest/vitest.mjs';

const build = { name: 'build', command: ['scripts/build.mjs'] };

/** They read the sources only, so they run at the same time. */
const sourceChecks = [
  { name: 'types of the core', command: [tsc, '-p', 'tsconfig.json'] },
  { name: 'types of the pages', command: [tsc, '-p', 'tsconfig.pages.json'] },
  { name: 'types of the extension', command: [tsc, '-p', 'extensions/tsconfig.json'] },
  { name: 'format and lint', command: [biome, 'check'] },
  { name: 'unit tests', command: [vitest, 'run'] },
];

/** Windows and browsers: they have the computer to themselves, because a busy one makes them miss their moments. */
const programTests = {
  name: 'tests of the running program',
  command: [vitest, 'run', '--config', 'vitest.program.config.ts'],
};

/**
 * Everything that `npm test` checks. What failed is told last.
 *
 * @returns {Promise<boolean>} whether all is well
 */
export async function runAllSteps() {
  const removeTemporaryFolder = useTemporaryFolder();
  for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP'])) {
    process.once(signal, async () => {
      endAllSteps();
      await removeTemporaryFolder();
      process.exit(128 + constants.signals[signal]);
    });
  }

  const results = await Promise.all([build, ...sourceChecks].map(runStep));
  if (process.platform !== 'linux') console.log(`left out         ${programTests.name}: they need Linux`);
  else if (results[0]?.passed) results.push(await runProgramTests());
  else console.log(`left out         ${programTests.name}: there is no build`);
  await removeTemporaryFolder();

  const failed = results.filter((result) => !result.passed);
  for (const { name, output } of failed) console.log(`\n===== ${name} =====\n${output.trim()}`);
  console.log(
    failed.length === 0 ? '\nAll is well.' : `\nFailed: ${failed.map(({ name }) => name).join(', ')}`,
  );
  return failed.length === 0;
}

/** What passes only at the second try is still shown, so that it gets mended. */
async function runProgramTests() {
  const first = await runStep(programTests);
  const files = first.passed ? [] : filesToRepeat(first.output);
  if (files.length === 0) return first;

  console.log(`\n===== ${first.name}, first try =====\n${first.output.trim()}\n`);
  return runStep({ name: `second try of ${files.join(', ')}`, command: [...programTests.command, ...files] });
}

/** Tests that are ended before their time cannot clean up, so everything temporary lies in one folder. */
function useTemporaryFolder() {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-test-'));
  process.env.TMPDIR = folder;
  return () => rm(folder, { recursive: true, force: true, maxRetries: 10 });
}
