/*
 * Measures in a page how rendering a canvas and wrapping text grow when the input is ten times as
 * large. The engine is bundled from its sources and evaluated in the page, where it becomes the
 * global `engine`. Each comparison supplies a function that writes a script for a given count, and
 * `compareWork` runs that script for both counts in the same page. The script travels as text, so
 * its input has to be written into it.
 */
import { build } from 'esbuild';
import { startProgram } from '../../tests/support/program';
import { inProject } from '../paths.mjs';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';

const CONNECTORS = 30;
const REPEATS = 5;
const SENTENCE = 'We discussed the plan for the editor. 会议记录：下周完成设计，然后开始（第二轮）测试。';

compareWork(`Rendering 300 nodes against 30, each with ${CONNECTORS} connectors`, [300, 30], (count) => {
  // JSON is also a valid JavaScript expression, so it can stand in the script as it is.
  const canvas = JSON.stringify(gridOfCards(count));
  return `await engine.renderCanvasSpec({ canvas: ${canvas} })`;
});

compareWork('Wrapping 1000 sentences against 100', [1000, 100], (count) => {
  return `engine.wrapTextToWidth(${JSON.stringify(SENTENCE.repeat(count))}, 520)`;
});

/** Runs in a real page, where text is measured and not estimated. */
function compareWork(
  title: string,
  [much, little]: readonly [number, number],
  script: (count: number) => string,
) {
  compare(title, {
    unit: 'µs',
    rounds: 7,
    prepare: async () => {
      const { page } = await startProgram();
      // Has to come before any measurement, since the scripts use the global `engine` that this
      // defines.
      await page.evaluate(await bundleEngine());
      const measureWork = await watchMainThread(page);
      const side = (count: number) => {
        // The script becomes the body of a loop without braces, so it has to be a single
        // statement. A second one would run once, after the loop.
        const work = `(async () => { for (let round = 0; round < ${REPEATS}; round++) ${script(count)}; })()`;
        return {
          name: `${count}:`,
          measure: async () => (await measureWork(() => page.evaluate(work))) / REPEATS,
        };
      };
      return { program: side(much), baseline: side(little) };
    },
  });
}

async function bundleEngine(): Promise<string> {
  // The entry is given as text and has no place of its own, so `resolveDir` says where its
  // relative imports start. With `write: false` the bundle stays in memory.
  const { outputFiles } = await build({
    stdin: {
      contents: `import { renderCanvasSpec } from './agentCanvas';
        import { wrapTextToWidth } from './text/wrapText';
        globalThis.engine = { renderCanvasSpec, wrapTextToWidth };`,
      resolveDir: inProject('src', 'utils', 'diagrams'),
    },
    bundle: true,
    packages: 'external',
    external: ['*?worker&url'],
    write: false,
    logLevel: 'error',
  });
  return outputFiles.map(({ text }) => text).join('');
}

/** The grid itself is one of the nodes. */
function gridOfCards(nodes: number) {
  // 30 nodes are 29 cards and the grid. The remainder below keeps the ends of each connector on
  // existing cards: connector 25 goes from card 25 to card 3, since 32 % 29 is 3. With 299 cards
  // it goes to card 32.
  const cards = nodes - 1;
  return {
    layout: { type: 'grid', cols: 6 },
    children: Array.from({ length: cards }, (_, index) => ({
      type: 'card',
      props: { id: `card ${index}`, title: `卡片 ${index}`, body: SENTENCE },
    })),
    connectors: Array.from({ length: CONNECTORS }, (_, index) => ({
      from: `card ${index % cards}`,
      to: `card ${(index + 7) % cards}`,
      label: '依赖',
    })),
  };
}
