import { writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { PNG } from 'pngjs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

let program: Program;
let page: Page;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  await page.getByRole('listitem').first().waitFor();
  await create('Short', 'short');
  await page.evaluate(WATCH);
});
afterAll(() => program.stop());

const create = (title: string, content: string) =>
  page.evaluate<number>(
    `appBridge.notes.create(${JSON.stringify({ title, content })}).then(({ data }) => data.id)`,
  );

/**
 * From now on, where each paragraph in sight stood in the pictures that the window showed. It looks after the layout of
 * each frame, when nothing can change any more before it is painted.
 */
const WATCH = `
  window.places = {};
  const look = () => {
    for (const paragraph of document.querySelectorAll('[data-zezar-scroll-source] p')) {
      const { top, bottom } = paragraph.getBoundingClientRect();
      const isSeen = bottom > 0 && top < innerHeight && paragraph.checkVisibility({ visibilityProperty: true });
      if (isSeen && paragraph.textContent) (places[paragraph.textContent] ??= new Set()).add(Math.round(top));
    }
  };
  const frames = new ResizeObserver(look);
  const next = () => {
    frames.disconnect();
    frames.observe(document.documentElement);
    requestAnimationFrame(next);
  };
  next();
  undefined`;

/** The paragraphs that the user saw at more than one place. What scrolls stands at whole pixels, and text needn't. */
const readMoved = () =>
  page.evaluate<string[]>(
    'Object.keys(places).filter((text) => Math.max(...places[text]) - Math.min(...places[text]) > 1)',
  );

async function open(title: string): Promise<void> {
  await page.evaluate('places = {}');
  await page.getByRole('listitem').getByText(title, { exact: true }).click();
  await page.locator(`input[value="${title}"]`).waitFor();
}

/** Answers a text that shows pictures which were never drawn. */
function addPictures(...names: readonly string[]): string {
  const picture = PNG.sync.write(new PNG({ width: 900, height: 300 }));
  for (const name of names) {
    writeFileSync(path.join(program.userDataFolder, 'images', `${name}.png`), picture);
  }
  return names.map((name) => `![](images/${name}.png)`).join('\n\nbetween\n\n');
}

it('moves no text when the pictures above it come, the first time neither', async () => {
  await create('Pictures', `${addPictures('a', 'b')}\n\nbelow`);
  for (const title of ['Pictures', 'Short', 'Pictures']) {
    await open(title);
    await expect
      .poll(() => page.evaluate('Object.keys(places).at(-1)'))
      .toBe(title === 'Short' ? 'short' : 'below');
    await page.waitForTimeout(500);
    expect(await readMoved()).toEqual([]);
  }
});

it('leads to a section below pictures that were never drawn', async () => {
  const lines = Array.from({ length: 50 }, (_, line) => `end ${line}`);
  await create('Sections', [addPictures('c', 'd', 'e', 'f'), '## Goal', ...lines].join('\n\n'));
  await create('Way', '[[Sections#Goal]]');
  await open('Way');
  await page.locator(RICH_TEXT).getByText('Sections').click();
  const readDepth = () =>
    page.evaluate(`{
      const text = document.querySelector('[data-zezar-scroll-source]');
      const goal = [...text.querySelectorAll('h2')].find(({ textContent }) => textContent === 'Goal');
      goal && Math.round(Math.abs(goal.getBoundingClientRect().top - text.getBoundingClientRect().top));
    }`);
  await expect.poll(readDepth).toBe(0);
  await page.waitForTimeout(500);
  expect(await readDepth()).toBe(0);
});

it('shows a long note at once where it was left', async () => {
  await create('Long', Array.from({ length: 200 }, (_, line) => `line ${line}`).join('\n\n'));
  await open('Long');
  await page.evaluate(`document.querySelector('[data-zezar-scroll-source]').scrollTop = 3333`);
  await page.waitForTimeout(200);
  await page.evaluate('places = {}');
  const readLines = () =>
    page.evaluate<string[]>(
      `Object.entries(places).flatMap(([text, tops]) => (text.startsWith('line') ? text + ' at ' + [...tops] : []))`,
    );
  await expect.poll(readLines).not.toEqual([]);
  const left = await readLines();

  await open('Short');
  await open('Long');
  await page.waitForTimeout(500);
  expect(await readLines()).toEqual(left);
});

it('holds what is being read in its place when another device has written above it and below', async () => {
  const lines = Array.from({ length: 200 }, (_, line) => `row ${line}`);
  const id = await create('Shared', lines.join('\n\n'));
  await open('Shared');
  await page.evaluate(`document.querySelector('[data-zezar-scroll-source]').scrollTop = 3333`);
  await page.waitForTimeout(200);
  await page.evaluate('places = {}');
  await expect.poll(() => page.evaluate('Object.keys(places).length')).toBeGreaterThan(10);

  const content = ['new', 'newer', ...lines, 'end'].join('\n\n');
  await page.evaluate(`appBridge.notes.update(${id}, ${JSON.stringify({ content })})`);
  await page.locator(RICH_TEXT).getByText('newer').waitFor({ state: 'attached' });
  await page.waitForTimeout(300);
  expect(await readMoved()).toEqual([]);
  expect(await page.evaluate('Object.keys(places)')).not.toContain('newer');
});

it('stays under a pointer that trembles in its last line, so that the next letter replaces nothing', async () => {
  const text = Array.from({ length: 60 }, (_, index) => `Line ${index} of many`).join('\n\n');
  const id = await create('Tall', text);
  await open('Tall');
  const lines = page.locator(`${RICH_TEXT} p`);
  await lines.first().waitFor();
  const places = await Promise.all((await lines.all()).slice(0, 30).map((line) => line.boundingBox()));
  const view = await page.locator('[data-zezar-scroll-source]').boundingBox();
  const bottom = view ? view.y + view.height : 0;
  const last = places.findLast((place) => place && place.y + place.height < bottom);
  if (!last) throw new Error('No line is in sight');
  await page.mouse.move(last.x + 40, last.y + 12);
  await page.mouse.down();
  await page.mouse.move(last.x + 40, last.y + 11);
  await page.mouse.up();
  await page.keyboard.type('X');
  await page.evaluate('__flushEditorSaves()');
  const stored = await page.evaluate<string>(
    `appBridge.notes.getById(${id}).then(({ data }) => data.content)`,
  );
  expect(stored).toContain('X');
  expect(stored.replace('X', '')).toBe(text);
});
