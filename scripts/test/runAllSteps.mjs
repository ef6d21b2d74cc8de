import { mkdtempSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { constants, tmpdir } from 'node:os';
import path from 'node:path';
import { stripVTControlCharacters } from 'node:util';
import { canRunWindowsBuilds } from '../prepare/canRunWindowsBuilds.mjs';
import { endAllSteps, runStep } from './runStep.mjs';

const tsc = 'node_modules/typescript/bin/tsc';
const biome = 'node_modules/@biomejs/biome/bin/biome';
/** What passed isn't listed, so that what failed is found. */
const vitest = [
  'node_modules/vitest/vitest.mjs',
  'run',
  '--reporter=minimal',
  '--reporter=scripts/test/StepReporter.mjs',
];

const build = { name: 'build', command: ['scripts/build.mjs'] };

/** They read the sources only, so they run at the same time. */
const sourceChecks = [
  { name: 'types of the core', command: [tsc, '-p', 'tsconfig.json'] },
  { name: 'types of the pages', command: [tsc, '-p', 'tsconfig.pages.json'] },
  { name: 'types of the extension', command: [tsc, '-p', 'extensions/tsconfig.json'] },
  { name: 'format and lint', command: [biome, 'check'] },
  { name: 'unit tests', command: vitest },
];

/** Windows and browsers: they have the computer to themselves, because a busy one makes them miss their moments. */
const programTests = {
  name: 'tests of the running program',
  command: [...vitest, '--config', 'vitest.program.config.ts'],
};

/**
 * Everything that `npm test` checks. Test files that failed get a second try at the end. What failed is told last.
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
  else if (results[0]?.passed) results.push(await runStep(programTests));
  else console.log(`left out         ${programTests.name}: there is no build`);
  if (!canRunWindowsBuilds)
    console.log('left out         tests under Wine: they need Debian or Ubuntu for x64');
  const repeated = results.flatMap(({ failedFiles }) => failedFiles);
  for (const [index, result] of results.entries()) {
    if (result.failedFiles.length > 0) results[index] = await tryAgain(result);
  }
  await removeTemporaryFolder();

  const failed = results.filter((result) => !result.passed);
  for (const { step, output } of failed) console.log(`\n===== ${step.name} =====\n${toReport(output)}`);
  if (repeated.length > 0) console.log(`\nNeeded a second try:\n${repeated.join('\n')}`);
  console.log(
    failed.length === 0 ? '\nAll is well.' : `\nFailed: ${failed.map(({ step }) => step.name).join(', ')}`,
  );
  return failed.length === 0;
}

/**
 * Runs the files that failed once more, one after the other and with the computer to themselves. What passes then is still shown,
 * so that it gets mended.
 *
 * @param {import('./runStep.mjs').StepResult} first
 */
function tryAgain({ step: { name, command }, output, failedFiles }) {
  console.log(`\n===== ${name}, first try =====\n${toReport(output)}\n`);
  return runStep({ name: `${name}, second try`, command: [...command, '--maxWorkers=1', ...failedFiles] });
}

/**
 * Of a run that came to its summary, everything: that is only what failed. Else what was said last.
 *
 * @param {string} output
 */
function toReport(output) {
  const text = output.trim();
  return /^ *Test Files /m.test(stripVTControlCharacters(text))
    ? text
    : text.split('\n').slice(-100).join('\n');
}

/** Tests that are ended before their time cannot clean up, so everything temporary lies in one folder. */
function useTemporaryFolder() {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-test-'));
  process.env.TMPDIR = folder;
  return () => rm(folder, { recursive: true, force: true, maxRetries: 10 });
}
