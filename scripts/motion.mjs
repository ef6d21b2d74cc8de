import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { chromium } from 'playwright-core';

// Shows what flashes, jumps or lies over something else while the program is used: films the window, puts the pictures that
// differ on a sheet for each step, and lists what moved after it had appeared. CONTRIBUTING.md tells how to use it.

/** @typedef {import('playwright-core').Page} Page */
/** @typedef {import('playwright-core').Locator} Locator */
/** @typedef {(tools: { page: Page, press: typeof press }) => Promise<unknown>} Step */

const SCREEN_SIZE = process.env.SIZE ?? '1280x850';
const SETTLED_MS = 1500;

/** Each picture that differs from the one before, with its second. */
const SHEET =
  "mpdecimate=hi=256:lo=128:frac=0.0005,scale=420:-1,drawtext=text='%{pts}':fontsize=15:fontcolor=red:box=1,tile=5x8:padding=4";

/** Once for each page: a second run would list everything twice. */
const WATCH_MOVES = `if (!window.moves) {
  const nameOf = (node) => {
    const element = node?.nodeType === 1 ? node : node?.parentElement;
    return element ? element.localName + ' "' + (element.textContent ?? '').trim().slice(0, 20) + '"' : '?';
  };
  const placeOf = ({ x, y, width, height }) => [x, y, width, height].map(Math.round).join(' ');
  window.moves = [];
  new PerformanceObserver((list) => {
    for (const { startTime, value, sources } of list.getEntries()) {
      if (value < 0.002) continue;
      const what = sources.map((one) => nameOf(one.node) + ': ' + placeOf(one.previousRect) + ' -> ' + placeOf(one.currentRect));
      window.moves.push('  after ' + Math.round(startTime - window.stepStart) + ' ms ' + what.slice(0, 3).join('; '));
    }
  }).observe({ type: 'layout-shift' });
}`;

const [port = '', folder = '', stepsFile] = process.argv.slice(2);
if (!port || !folder) throw new Error('node scripts/motion.mjs <debugging port> <folder> [steps.mjs]');
mkdirSync(folder, { recursive: true });
const page = await findMainWindow();
page.setDefaultTimeout(5000);
await page.evaluate(WATCH_MOVES);
/** @type {Record<string, Step>} */
const steps = stepsFile ? await import(pathToFileURL(path.resolve(stepsFile)).href) : await listVisits();
for (const [name, step] of Object.entries(steps)) {
  const moves = await film(name, step);
  console.log([`${name}: ${moves.length === 0 ? 'nothing moved' : ''}`, ...moves].join('\n'));
}
process.exit();

async function findMainWindow() {
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
  for (const context of browser.contexts()) {
    context.on('dialog', () => {}); // otherwise the tool would answer the page's questions
    for (const page of context.pages()) if (await page.locator('[data-tour="notes"]').count()) return page;
  }
  throw new Error('There is no main window behind this port');
}

/**
 * In the page itself: what moves within half a second of a real click counts as its answer, and would not be listed.
 *
 * @param {Locator} target
 */
function press(target) {
  return target.dispatchEvent('click');
}

/** All views and the first notes, twice: the first time their code is loaded. */
async function listVisits() {
  /** @type {Record<string, Step>} */
  const visits = {};
  /** @type {string[]} */
  const views = await page.evaluate(
    `[...document.querySelectorAll('[data-tour]')].map((one) => one.dataset.tour)`,
  );
  for (const round of [1, 2]) {
    for (const view of views) {
      if (view !== 'ai-quick')
        visits[`${round}-${view}`] = () => press(page.locator(`[data-tour="${view}"]`));
    }
    visits[`${round}-notes-again`] = () => press(page.locator('[data-tour="notes"]'));
    for (const row of [0, 1, 2])
      visits[`${round}-note-${row}`] = () => press(page.getByRole('listitem').nth(row));
  }
  return visits;
}

/**
 * @param {string} name
 * @param {Step} step
 * @returns {Promise<string[]>} what moved
 */
async function film(name, step) {
  const file = path.join(folder, `${name}.mkv`);
  const input = [
    '-f',
    'x11grab',
    '-framerate',
    '30',
    '-video_size',
    SCREEN_SIZE,
    '-i',
    process.env.DISPLAY ?? ':0',
  ];
  const lossless = ['-c:v', 'libx264', '-qp', '0', '-preset', 'ultrafast'];
  const quiet = ['-nostdin', '-v', 'error', '-y'];
  const camera = spawn('ffmpeg', [...quiet, ...input, ...lossless, file], { stdio: 'inherit' });
  const ended = once(camera, 'exit');
  await sleep(700);
  await page.evaluate('window.moves = []; window.stepStart = performance.now()');
  try {
    await step({ page, press });
  } catch (error) {
    console.log(`${name}: ${String(error).split('\n')[0]}`);
  }
  await sleep(SETTLED_MS);
  camera.kill('SIGINT');
  await ended;
  spawnSync('ffmpeg', [
    ...quiet,
    '-i',
    file,
    '-vf',
    SHEET,
    '-frames:v',
    '1',
    path.join(folder, `${name}.png`),
  ]);
  return page.evaluate('window.moves');
}
