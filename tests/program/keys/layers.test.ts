import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Program, startProgram } from '../../support/program';
import { waitForBridge } from '../../support/waitForBridge';
import { STATES } from './states';

/**
 * Where one writes, and presses something beside it: what opens is left again, and what takes no words leaves the keyboard where it
 * was. From a title or the search, the text's own tools lead into the text.
 */
const PLACES = [
  'rich text',
  'source text',
  'own window',
  "todo's text",
  "todo's description",
  'timeline',
  'quick add',
  'quick note',
  'whiteboard text',
];
/** With a space, which would press a button that has kept the keyboard. */
const LETTERS = 'a b';
/** They end the window or what was written, or open a window of the system. */
const LEFT_OUT =
  /关闭|最小化|最大化|删除|还原|移到|迷你栏|附件|图片|文件|导入|录音|语音|^新建|随手记|全屏|独立窗口|新窗口/;
const PALETTE = 'Control+Shift+P';
const KEYS = ['Control+K', 'Control+J', PALETTE];
const WAYS = ['Escape', 'click beside', 'choose'] as const;
const TITLE_BAR = 'title bar';
/** These run with the other tests. */
const STRONGEST_OPENERS = ['Control+K', PALETTE, 'right click', '更多操作', '# 标签'];
const STRONGEST_CONTROLS = [TITLE_BAR, '窗口置顶', '置顶笔记', '收起侧栏', '折叠工具栏 (⌘/Ctrl + .)'];

/** Names and middles of all that can be pressed. */
const LIST_CONTROLS = `[...document.querySelectorAll('a, button, [role], input')]
  .filter((one) => one.matches('a, button, [role="button"], [role="combobox"], [role="separator"], [role="switch"], input'))
  .filter((one) => one.checkVisibility({ visibilityProperty: true, opacityProperty: true }) && !one.disabled && !one.matches(':read-write') && !one.closest('[inert], [aria-hidden="true"]'))
  .map((one) => {
    const { left, top, width, height } = one.getBoundingClientRect();
    const name = one.getAttribute('aria-label') || one.innerText.replace(/\\s+/g, ' ').trim() || one.title;
    return [name, left + width / 2, top + height / 2, one.contains(document.elementFromPoint(left + width / 2, top + height / 2))];
  })
  .filter(([name], index, all) => name && all.findIndex(([other]) => other === name) === index)`;
const LIST_TEXTS = `[...document.querySelectorAll('input, textarea, [contenteditable="true"]')]
  .filter((one) => one.checkVisibility() && !one.closest('[inert]'))
  .map((one) => one.value ?? one.innerText)`;
const COUNT_LAYERS = `[...document.querySelectorAll('[role="dialog"], [role="menu"], [role="listbox"], .MuiModal-root')]
  .filter((one) => one.checkVisibility()).length`;
/** A dialog or menu that was left, and still counts as open. Of an open one, the Tab key reaches the edges. */
const FADING = '.MuiModal-root > [tabindex="-1"] + [tabindex="-1"]:visible';
const READ_FOCUSED = `(() => {
  const one = document.activeElement;
  const name = one.getAttribute('aria-label') || one.placeholder || one.title || one.tagName;
  return [name, (one.value ?? one.innerText ?? '').replaceAll('\\u00a0', ' ')];
})()`;

type Control = readonly [name: string, x: number, y: number, isFree: boolean];

let program: Program;
beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
});
afterAll(() => program.stop());

it.for(process.env.EVERY_KEY ? PLACES : PLACES.slice(0, 1))('%s', { timeout: 3_600_000 }, async (place) => {
  const faults: string[] = [];
  let { page, former } = await enter(place);
  const controls = (await page.evaluate<Control[]>(LIST_CONTROLS)).map(([name]) => name);
  const all = [...KEYS, 'right click', TITLE_BAR, ...controls];
  const openers = process.env.EVERY_KEY
    ? all.filter((name) => !LEFT_OUT.test(name))
    : [...STRONGEST_OPENERS, ...STRONGEST_CONTROLS];
  for (const opener of openers) {
    for (const way of WAYS) {
      const outcome = await openAndLeave(page, opener, way);
      const isOnlyPressed =
        outcome === 'opens nothing' && !KEYS.includes(opener) && (await isInSight(page, former));
      if (outcome === 'left' || isOnlyPressed) {
        await page.keyboard.type(LETTERS);
        const [where, text] = await page.evaluate<[string, string]>(READ_FOCUSED);
        if (text.includes(former.slice(0, -2) + LETTERS + former.slice(-2))) {
          for (const _ of LETTERS) await page.keyboard.press('Backspace');
          await page.locator(FADING).first().waitFor({ state: 'detached' });
          if (isOnlyPressed) break;
          continue;
        }
        // A tool may lead into the text that it belongs to.
        if (!isOnlyPressed || !text.includes(LETTERS)) {
          faults.push(`${opener}, ${way}: ${where} (${text.slice(0, 30)})`);
          console.log(`${place} | ${faults.at(-1)}`);
        }
      }
      ({ page, former } = await enter(place));
      if (outcome === 'opens nothing') break;
    }
  }
  expect(faults).toEqual([]);
});

async function enter(place: string): Promise<{ page: Page; former: string }> {
  const state = STATES[place];
  if (!state) throw new Error(`No state is called "${place}" any more`);
  const { page: main } = program;
  const others = () =>
    main
      .context()
      .pages()
      .filter((one) => one !== main);
  for (const one of others()) await one.close();
  await waitForBridge(main);
  await main.evaluate(`appBridge.settings.set('editorMode', '${state.editor ?? 'rich'}')`);
  await Promise.all([main.waitForEvent('load'), main.evaluate('setTimeout(() => location.reload())')]);
  await waitForBridge(main);
  await main.evaluate(`Object.keys(localStorage)
    .filter((name) => name !== 'Zezar-prefs')
    .forEach((name) => localStorage.removeItem(name))`);
  const former = `former${Date.now() % 1e6}`;
  await state.enter(main, former);
  const page = others()[0] ?? main;
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('ArrowLeft');
  return { page, former };
}

/** It may have gone with its view. */
async function isInSight(page: Page, text: string): Promise<boolean> {
  return (await page.evaluate<string[]>(LIST_TEXTS)).some((one) => one.includes(text));
}

async function openAndLeave(page: Page, opener: string, way: (typeof WAYS)[number]) {
  const countLayers = () => page.evaluate<number>(COUNT_LAYERS);
  const before = await countLayers();
  await open(page, opener);
  // However busy the computer is, the strongest open something. The assistant's panel then stays for the other ways.
  const mustOpen = !process.env.EVERY_KEY && way === WAYS[0] && STRONGEST_OPENERS.includes(opener);
  if (mustOpen) await expect.poll(countLayers, { message: opener }).toBeGreaterThan(before);
  await page.waitForTimeout(350);
  if ((await countLayers()) <= before) return 'opens nothing';
  if (way === 'Escape') await page.keyboard.press('Escape');
  else if (way === 'click beside') {
    // Neither place lies on a text.
    const [x, y] = page.url().includes('type=note') ? [300, 6] : [4, 300];
    const isCovered = await page.evaluate(
      `document.elementFromPoint(${x}, ${y}).closest('.MuiModal-root') !== null`,
    );
    // Beside a panel that stays, the page is usable, and a click there goes where it falls.
    if (!isCovered && opener !== PALETTE) return 'stays';
    await page.mouse.click(x, y);
  } else {
    const entry = page.locator('[role="menuitem"], [role="option"]').first();
    const text = await entry.innerText({ timeout: 200 }).catch(() => '');
    if (text === '' || LEFT_OUT.test(text)) return 'stays';
    await entry.click();
    await page.waitForTimeout(1000); // The choice may open something else.
    if ((await countLayers()) > before) await page.keyboard.press('Escape');
  }
  // A click beside a dialog in which one was writing leaves that, too.
  return (await countLayers()) < before ? 'place is gone' : 'left';
}

async function open(page: Page, opener: string): Promise<void> {
  if (KEYS.includes(opener)) return page.keyboard.press(opener);
  if (opener === TITLE_BAR) return page.mouse.click(300, 6);
  if (opener === 'right click') {
    const row = page.getByRole('listitem').first();
    return row.click({ timeout: 700, button: 'right' }).catch(() => {});
  }
  const controls = await page.evaluate<Control[]>(LIST_CONTROLS);
  const [, x, y, isFree] = controls.find(([name]) => name === opener) ?? [];
  // Something may lie over it.
  if (x !== undefined && y !== undefined && isFree) return page.mouse.click(x, y);
  if (!process.env.EVERY_KEY) throw new Error(`Nothing there is called "${opener}"`);
}
