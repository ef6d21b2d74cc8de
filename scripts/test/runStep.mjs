import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { inProject, projectFolder } from '../paths.mjs';

/**
 * @typedef {object} Step
 * @property {string} name
 * @property {string[]} command a script inside the project and its arguments
 *
 * @typedef {object} StepResult
 * @property {Step} step
 * @property {boolean} passed
 * @property {string} output
 * @property {readonly string[]} failedFiles the test files to blame, when nothing else is
 */

/** Against hanging only: so long a step may be silent. How long it takes altogether depends on the computer. */
const limitMs = 10 * 60_000;
const progressMs = 60_000;
/** @type {Set<number>} */
const running = new Set();
let isEnding = false;

/**
 * Runs a step, tells in one line how it went and keeps what it printed. Tests tell meanwhile how far they are.
 *
 * @param {Step} step
 * @returns {Promise<StepResult>}
 */
export async function runStep(step) {
  const {
    name,
    command: [script = '', ...args],
  } = step;
  const start = performance.now();
  const child = spawn(process.execPath, [inProject(script), ...args], {
    cwd: projectFolder,
    env: { ...process.env, ...(process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }) },
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    detached: process.platform !== 'win32', // a process group, so that whatever it starts can be ended with it
  });
  const group = child.pid;
  if (group === undefined) throw new Error(`Cannot run ${script}`);
  running.add(group);

  let output = '';
  let progress = '';
  /** @type {readonly string[]} */
  let failedFiles = [];
  const hangs = setTimeout(() => {
    output += `\nStopped, because nothing was heard of it for ${limitMs / 60_000} minutes.\n`;
    endGroup(group);
  }, limitMs);
  for (const stream of [child.stdout, child.stderr]) {
    stream?.setEncoding('utf8').on('data', (text) => {
      output += text;
      hangs.refresh();
    });
  }
  child.on('message', (/** @type {{ done: number, total: number } | { failed: string[] }} */ news) => {
    if ('failed' in news) failedFiles = news.failed;
    else progress = `${news.done} of ${news.total} files`;
    hangs.refresh();
  });
  const news = setInterval(() => {
    if (progress) console.log(`        ${secondsSince(start)} s  ${name}: ${progress}`);
  }, progressMs);

  const closed = Promise.all([once(child, 'close'), once(child, 'disconnect')]);
  const [exitCode] = await once(child, 'exit');
  if (isEnding) await new Promise(() => {}); // nothing is told and nothing follows
  clearTimeout(hangs);
  clearInterval(news);
  endGroup(group);
  await closed;

  const passed = exitCode === 0;
  console.log(`${passed ? 'passed' : 'FAILED'}  ${secondsSince(start)} s  ${name}`);
  return { step, passed, output, failedFiles };
}

/** @param {number} start */
function secondsSince(start) {
  return ((performance.now() - start) / 1000).toFixed(1).padStart(5);
}

/** For an end before the time: nothing that the steps have started stays behind. The process must end soon after. */
export function endAllSteps() {
  isEnding = true;
  for (const group of running) endGroup(group);
}

/** @param {number} group */
function endGroup(group) {
  running.delete(group);
  try {
    process.kill(process.platform === 'win32' ? group : -group, 'SIGKILL');
  } catch (error) {
    const hasEnded = error instanceof Error && 'code' in error && error.code === 'ESRCH';
    if (!hasEnded) throw error;
  }
}
