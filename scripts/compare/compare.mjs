// Reads the same clipboards, texts, pages and documents with two states of the code, and prints what comes out otherwise:
//   npm run compare -- COMMIT [--ways | --brief] [FILE-OR-FOLDER ...]
// COMMIT is the state before, and the working tree the state after. What is named is read beside the samples. `--ways` shows where
// the ways into a note differ, `--brief` only the names of what comes out otherwise, and leaves long samples out.
import { execFileSync, spawn } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { inProject, projectFolder } from '../paths.mjs';

/** @typedef {{ text: string, ms: number }} Result */

const words = process.argv.slice(2);
const [commit, ...named] = words.filter((word) => !word.startsWith('--'));
const isBrief = words.includes('--brief');
if (!commit) {
  console.error('Name the commit to compare with, and then files or folders to read as well.');
  process.exit(2);
}

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'compare-'));
process.on('exit', () => fs.rmSync(folder, { recursive: true, force: true }));
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1));

const states = { before: path.join(folder, 'before'), after: path.join(folder, 'after') };
for (const state of Object.values(states)) fs.mkdirSync(state);
run('git archive "$1" | tar -x -C "$2"', commit, states.before);
run(
  'git ls-files -coz --exclude-standard | tar --null --ignore-failed-read -c -T - | tar -x -C "$1"',
  states.after,
);
const samples = [inProject('scripts', 'compare', 'samples'), ...named.map((name) => path.resolve(name))];
const [before, after] = await Promise.all([read(states.before), read(states.after)]);
showDifferences();
showWays();

function showDifferences() {
  const names = Object.keys(before.results);
  let count = 0;
  for (const name of names) {
    const old = /** @type {Result} */ (before.results[name]);
    const now = after.results[name];
    const isSlower = now !== undefined && now.ms > 2 * old.ms + 300;
    if (now?.text === old.text && !isSlower) continue;
    count++;
    console.log(`${isBrief ? '' : '\n=== '}${name}${isSlower ? ` · ${now.ms} ms, before ${old.ms}` : ''}`);
    if (now?.text !== old.text && !isBrief) console.log(difference(old.text, now?.text ?? ''));
  }
  console.log(`\n${count} of ${names.length} come out otherwise.`);
}

function showWays() {
  for (const way of ['source', 'a clipped selection', 'an imported page']) {
    /** @param {typeof before.ways} ways */
    const differing = (ways) => Object.entries(ways).filter(([, texts]) => texts[way] !== texts['rich text']);
    const now = differing(after.ways);
    console.log(
      `${now.length} of ${Object.keys(after.ways).length} clipboards read otherwise in ${way} than in rich text (before: ${differing(before.ways).length}).`,
    );
    if (!words.includes('--ways')) continue;
    for (const [name, texts] of now) {
      console.log(`\n=== rich text, and ${way} · ${name}`);
      console.log(difference(texts['rich text'] ?? '', texts[way] ?? ''));
    }
  }
}

/**
 * Both states are read by the present samples and functions.
 *
 * @param {string} state
 * @returns {Promise<{ results: Record<string, Result>, ways: Record<string, Record<string, string>> }>}
 */
async function read(state) {
  fs.symlinkSync(inProject('node_modules'), path.join(state, 'node_modules'));
  const place = path.join(state, 'scripts', 'compare', 'inside');
  fs.cpSync(inProject('scripts', 'compare', 'inside'), place, { recursive: true });
  const output = path.join(state, 'compared-');
  const env = {
    ...process.env,
    NO_COLOR: '1',
    COMPARE_OUTPUT: output,
    COMPARE_SAMPLES: JSON.stringify(samples),
    COMPARE_SKIP: isBrief ? 'long-' : '',
  };
  const log = fs.openSync(`${state}.log`, 'w');
  const vitest = ['node_modules/vitest/vitest.mjs', 'run', '--config', path.join(place, 'vitest.config.mjs')];
  const child = spawn(process.execPath, vitest, { cwd: state, env, stdio: ['ignore', log, log] });
  const code = await new Promise((done) => child.on('exit', done));
  if (code !== 0) throw new Error(fs.readFileSync(`${state}.log`, 'utf8').slice(-3000));
  const [texts, documents, ways] = ['texts', 'documents', 'ways'].map((part) =>
    JSON.parse(fs.readFileSync(`${output}${part}.json`, 'utf8')),
  );
  return { results: { ...texts, ...documents }, ways };
}

/**
 * @param {string} old
 * @param {string} now
 */
function difference(old, now) {
  const [a = '', b = ''] = ['a', 'b'].map((name) => path.join(folder, name));
  fs.writeFileSync(a, `${old}\n`);
  fs.writeFileSync(b, `${now}\n`);
  return run('diff -U1 "$1" "$2" | tail -n +3 | cut -c1-300 | head -60; true', a, b).trimEnd();
}

/**
 * @param {string} script
 * @param {string[]} args
 */
function run(script, ...args) {
  return execFileSync('bash', ['-c', `set -o pipefail; ${script}`, '-', ...args], {
    cwd: projectFolder,
    encoding: 'utf8',
    maxBuffer: 2 ** 28,
  });
}
