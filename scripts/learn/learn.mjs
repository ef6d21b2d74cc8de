// Learns from marked pages which lines of a page are its text: npm run learn
// Each page under pages/ says by `data-keep` what a reader wants to have, and by `data-drop` what stands around it.
import { writeFileSync } from 'node:fs';
import { buildSync } from 'esbuild';
import { inProject } from '../paths.mjs';
import { growForest } from './growForest.mjs';

/** @typedef {{ page: string, isKept: boolean, isDrawn?: boolean, signs: object, names: string[], words: string[], labels: string[] }} Line */

const PARTS = 5;
const [FEWEST_PAGES, LEAST_WEIGHT] = [5, 0.4];
/** Of a word that was seen seldom, little is known. */
const DOUBT = 1.5;
const FOLDERS = ['scripts/learn/pages', 'scripts/compare/inside/pages'];
const TABLE = inProject('core/services/clipper/page/learned.json');

const outfile = inProject('node_modules/.cache/learn/readLines.mjs');
buildSync({
  entryPoints: [inProject('scripts/learn/inside/readLines.mjs')],
  outfile,
  bundle: true,
  platform: 'node',
  format: 'esm',
  packages: 'external',
});
const { readPages, measure, judge } = await import(outfile);
/** @type {Line[]} */
const lines = readPages(FOLDERS.map((folder) => inProject(folder)));

if (process.argv.includes('--check')) check();
else {
  const { names, words, trees } = learn(lines);
  writeFileSync(TABLE, `${JSON.stringify({ names, words, trees })}\n`);
}

/** How well pages are read that it hasn't learned from. */
function check() {
  const judged = inParts(lines, (part, others) => {
    const { judge } = learn(others);
    return part.map((line) => ({ ...line, value: judge(line) }));
  });
  const kept = judged.filter((line) => line.isKept);
  const left = judged.filter((line) => !line.isKept);
  for (const limit of [-2, -1.5, -1.2, -1, -0.8, -0.5, 0]) {
    const missing = tell(kept, ({ value }) => value <= limit);
    console.log(
      `At ${limit}, ${missing} of the text is missing, and ${tell(left, ({ value }) => value > limit)} of the rest comes.`,
    );
  }
}

/** @param {readonly Line[]} known */
function learn(known) {
  // A word is tried on other pages than those that gave it its weight: it must hold for pages that nobody has seen.
  const rows = inParts(known, (part, others) => {
    const weights = weighWords(others);
    return part.map((line) => ({ line, signs: measure(line, weights) }));
  });
  const weights = weighWords(known);
  const trees = growForest(
    rows.map(({ signs }) => signs),
    rows.map(({ line }) => line.isKept),
  );
  return { ...weights, trees, judge: (/** @type {Line} */ line) => judge(measure(line, weights), trees) };
}

/** @param {readonly Line[]} known */
function weighWords(known) {
  const telling = known.filter((line) => !line.isDrawn);
  return { names: weigh(telling, (line) => line.names), words: weigh(telling, (line) => line.words) };
}

/**
 * How much more often a word stands in texts than around them. It counts once on each page.
 *
 * @param {readonly Line[]} known
 * @param {(line: Line) => readonly string[]} list
 */
function weigh(known, list) {
  const inText = countPages(
    known.filter((line) => line.isKept),
    list,
  );
  const around = countPages(
    known.filter((line) => !line.isKept),
    list,
  );
  /** @type {Record<string, number>} */
  const weights = {};
  for (const word of new Set([...inText.found.keys(), ...around.found.keys()])) {
    const count = (inText.found.get(word)?.size ?? 0) + (around.found.get(word)?.size ?? 0);
    const weight = Math.log(share(word, inText) / share(word, around));
    if (count >= FEWEST_PAGES && Math.abs(weight) > LEAST_WEIGHT) weights[word] = Number(weight.toFixed(2));
  }
  return weights;
}

/**
 * @param {readonly Line[]} some
 * @param {(line: Line) => readonly string[]} list
 */
function countPages(some, list) {
  /** @type {Map<string, Set<string>>} */
  const found = new Map();
  for (const line of some)
    for (const word of list(line)) found.set(word, (found.get(word) ?? new Set()).add(line.page));
  return { found, count: new Set(some.map((line) => line.page)).size };
}

/** @param {string} word @param {ReturnType<typeof countPages>} pages */
function share(word, { found, count }) {
  return ((found.get(word)?.size ?? 0) + DOUBT) / (count + 2 * DOUBT);
}

/**
 * @template Result
 * @param {readonly Line[]} all
 * @param {(part: Line[], others: Line[]) => Result[]} use
 */
function inParts(all, use) {
  const pages = [...new Set(all.map(({ page }) => page))];
  const places = new Map(pages.map((page, at) => [page, at % PARTS]));
  return Array.from({ length: PARTS }, (_, part) => {
    const isIn = (/** @type {Line} */ line) => places.get(line.page) === part;
    return use(
      all.filter(isIn),
      all.filter((line) => !isIn(line)),
    );
  }).flat();
}

/**
 * @template Item
 * @param {readonly Item[]} all
 * @param {(item: Item) => boolean} isOne
 */
function tell(all, isOne) {
  return `${((100 * all.filter(isOne).length) / all.length).toFixed(1)} %`;
}
