import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

/** The editor begins a new step after half a second. */
const PAUSE_MS = 650;
const ACTS = 40;
const SEED = 4;

/** A text that was there, as it is shown and as it is stored. */
interface Place {
  readonly words: string;
  markdown?: string;
}

let program: Program;
let page: Page;
let input: CDPSession;
let noteId: number;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  input = await page.context().newCDPSession(page);
  await page.getByRole('listitem').first().waitFor();
  noteId = await create('日记', '早上');
  await create('旁边', '别的');
});
afterAll(() => program.stop());

const create = (title: string, content: string) =>
  page.evaluate<number>(
    `appBridge.notes.create(${JSON.stringify({ title, content })}).then(({ data }) => data.id)`,
  );
const type = (text: string) => page.keyboard.type(text, { delay: 20 });

async function open(title: string): Promise<void> {
  await page.getByRole('listitem').getByText(title, { exact: true }).click();
  await page.locator(`input[value="${title}"]`).waitFor();
}

async function goOnWriting(): Promise<void> {
  await open('日记');
  await page.locator(RICH_TEXT).click({ position: { x: 5, y: 5 } });
  await page.keyboard.press('Control+End');
}

async function compose(letters: string, word: string): Promise<void> {
  for (let end = 1; end <= letters.length; end++) {
    const text = letters.slice(0, end);
    await input.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
  }
  await input.send('Input.insertText', { text: word });
}

async function paste(text: string): Promise<void> {
  await page.evaluate(`{
    const write = (event) => {
      event.preventDefault();
      event.stopPropagation();
      event.clipboardData.setData('text/plain', ${JSON.stringify(text)});
    };
    addEventListener('copy', write, { once: true, capture: true });
    document.execCommand('copy');
  }`);
  await page.keyboard.press('Control+v');
}

/** What each adds to the end of the note. */
const WRITINGS: Readonly<Record<string, () => Promise<void>>> = {
  '记得带钥匙。': () => type('记得带钥匙。'),
  '见[[旁边]]，': () => type('见[[旁边]]，'),
  会议改到周五: () => paste('会议改到周五'),
  我们去公园: async () => {
    await compose('women', '我们');
    await compose('qu', '去');
    await compose('gongyuan', '公园');
  },
  '看 **重点**吧': () => type('看 **重点**吧'),
  '看 ~~一定~~吧': () => type('看 ~~一定~~吧'),
  '看 `代码`吧': () => type('看 `代码`吧'),
};

const withoutSigns = (text: string) => text.replace(/[*~`\s]/g, '');

async function read(): Promise<Required<Place>> {
  const words = await page.locator(RICH_TEXT).innerText();
  await page.evaluate('__flushEditorSaves()');
  const markdown = await page.evaluate<string>(
    `appBridge.notes.getById(${noteId}).then(({ data }) => data.content)`,
  );
  return { words: words.replaceAll('\u200b', ''), markdown };
}

it('leads back and forth through all that was written in Chinese, also after a look at another note', async () => {
  let seed = SEED;
  const choose = <Item>(items: readonly Item[]): Item => {
    seed = (seed * 1_103_515_245 + 12_345) % 2 ** 31;
    return items[Math.floor((seed / 2 ** 31) * items.length)] as Item;
  };
  await goOnWriting();
  let places: Place[] = [await read()];
  let at = 0;

  const write = async (): Promise<void> => {
    const [added, act] = choose(Object.entries(WRITINGS));
    const before = places[at]?.markdown ?? '';
    // Signs that undo has left would pair with new ones.
    const isApart = /[*~`]/.test(added);
    if (isApart) await page.keyboard.press('Enter');
    await act();
    await sleep(PAUSE_MS);
    const place = await read();
    expect(place.markdown).toBe(`${before}${isApart ? '\n\n' : ''}${added}`);
    places = [...places.slice(0, at + 1), place];
    at += 1;
  };
  const step = async (key: string, by: number): Promise<void> => {
    await page.keyboard.press(`Control+${key}`);
    await sleep(50);
    const { words } = await read();
    // A typed mark is undone before its words are, and what follows it before both.
    const [before, present] = [places[at - 1]?.words, places[at]?.words];
    const isBetween = by < 0 && before !== undefined && ![before, present].includes(words);
    if (isBetween && withoutSigns(words).startsWith(withoutSigns(before))) places.splice(at, 0, { words });
    else at = Math.min(Math.max(at + by, 0), places.length - 1);
    expect(words).toBe(places[at]?.words);
  };
  const acts = [
    write,
    write,
    async () => {
      for (let times = choose([1, 2, 3, 4]); times > 0; times--) await step('z', -1);
    },
    async () => {
      for (let times = choose([1, 2, 3, 4]); times > 0; times--) await step('y', 1);
    },
    async () => {
      // Whoever comes back to the end of a mark writes on in it.
      if (/[*~`]$/.test(places[at]?.markdown ?? '')) return;
      await open('旁边');
      await goOnWriting();
    },
  ];
  for (let count = 0; count < ACTS; count++) {
    await choose(acts)();
    const { markdown } = await read();
    const place = places[at] as Place;
    place.markdown ??= markdown;
    expect(markdown).toBe(place.markdown);
  }
});
