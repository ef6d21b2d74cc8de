/*
 * Times what a person does in the notes window: typing, opening and scrolling the list, reloading
 * it, saving and following a link. Typing is compared with a bare text area in the same page,
 * everything else between a window with many notes and one with few. These two windows are opened
 * once and shared, so each measurement must leave its window in a state from which the next round
 * and the next comparison can begin.
 */
import type { Page } from 'playwright-core';
import { startWithSourceEditor } from '../../tests/support/screens/editors';
import { compare } from './support/compare';
import { type MeasureWork, watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const MANY = 10_000;
const FEW = 150;
const KEYS = 60;
const FRAMES = 60;

/** 200 KB, in both languages. */
const LONG_TEXT = 'We discussed the plan for the **editor**. 会议记录：下周完成设计。\n'.repeat(2500);

/**
 * Also placed between single quotes in the scripts below, so it must not contain one itself.
 */
const SOURCE = '[data-zezar-note-editor] textarea';

interface NotesWindow {
  readonly page: Page;
  readonly measure: MeasureWork;
}

/** As fast as people type, so that what runs in their short pauses counts as well. */
compare('A key typed into a note of 200 KB', {
  unit: 'µs',
  rounds: 3,
  prepare: async () => {
    const { page, measure } = await openNotes(await makeNoteFolder(1, LONG_TEXT));
    await page.getByRole('listitem').click();
    // Sixty keys at 100 ms apart take about six seconds, and the result is divided by 60.
    // Control+End acts on whichever element has the focus, so the caller has to set it first.
    const typeAtEnd = async () => {
      await page.keyboard.press('Control+End');
      return (await measure(() => page.keyboard.type('a'.repeat(KEYS), { delay: 100 }))) / KEYS;
    };
    return {
      program: {
        name: 'note editor',
        // Saving follows the measurement, so its cost is left out and no unsaved keys remain when
        // the bare area has its turn.
        measure: async () => {
          await page.locator(SOURCE).focus();
          const time = await typeAtEnd();
          await save(page);
          return time;
        },
      },
      baseline: {
        name: 'bare text area',
        measure: async () => {
          await page.evaluate(PUT_BARE_AREA_IN_PLACE);
          const time = await typeAtEnd();
          await page.evaluate(TAKE_BARE_AREA_AWAY);
          return time;
        },
      },
    };
  },
});

compareLists('Opening the notes list', async ({ page, measure }) => {
  // The trash is empty, so the items disappear there. Waiting for that ensures that the item
  // awaited below belongs to the list opened anew.
  await page.getByRole('button', { name: '回收站' }).click();
  await page.getByRole('listitem').first().waitFor({ state: 'detached' });
  return measure(async () => {
    await page.getByRole('button', { name: '返回笔记' }).click();
    await page.getByRole('listitem').first().waitFor();
    await page.evaluate(TWO_FRAMES);
  });
});

compareLists(
  'A frame of scrolling the notes list',
  async ({ page, measure }) => (await measure(() => page.evaluate(SCROLL_LIST))) / FRAMES,
);

compareLists('Loading the notes anew', async ({ page, measure }) => {
  const search = page.getByRole('textbox', { name: '搜索' });
  // Filling in the value that is already there would change nothing, so the rounds switch between
  // an empty field and a single blank.
  const otherBlank = (await search.inputValue()) === '' ? ' ' : '';
  return measure(async () => {
    await search.fill(otherBlank); // No text to search for, so the whole list is loaded.
    // The wait belongs to the measured work, so a load that begins a little after the input is
    // included.
    await page.waitForTimeout(400);
    await page.evaluate('appBridge.system.getPlatform()'); // The core answers in order.
    await page.evaluate(TWO_FRAMES);
  });
});

compareLists('Opening a note, changing and saving it', async ({ page, measure }) => {
  // Another note is open beforehand, so the measured click also includes leaving it.
  await page.getByRole('listitem').first().click();
  return measure(async () => {
    await page.getByRole('listitem').nth(4).click();
    await page.locator(SOURCE).press('x');
    await save(page);
  });
});

/**
 * Both windows draw on this counter: in the first round one gets the title with 0, the other the
 * one with 1. A title used twice could belong to a note that exists by then.
 */
let linksClicked = 0;

compareLists('A click on a link to a note that is not there yet', async ({ page, measure }) => {
  const title = `新的 ${linksClicked++}`;
  await page.getByRole('listitem').nth(4).click();
  // fill replaces the whole content, so the link is all the preview has to show.
  await page.locator(SOURCE).fill(`[[${title}]]`);
  await save(page);
  await page.getByLabel('预览模式').click();
  const link = page.locator('.markdown-preview a', { hasText: title });
  await link.waitFor();
  // The link vanishes when its note gives way to the new one, which marks the end of the click's
  // work.
  const time = await measure(async () => {
    await link.click();
    await link.waitFor({ state: 'detached' });
    await page.evaluate(TWO_FRAMES);
  });
  // The next round needs the text area again, which is looked for in edit mode.
  await page.getByLabel('编辑模式').click();
  return time;
});

function compareLists(what: string, measure: (window: NotesWindow) => Promise<number>): void {
  compare(`${what}, ${MANY} notes against ${FEW}`, {
    unit: 'µs',
    rounds: 7,
    prepare: async () => {
      const { many, few } = await openLists();
      return {
        program: { name: `${MANY} notes`, measure: () => measure(many) },
        baseline: { name: `${FEW} notes`, measure: () => measure(few) },
      };
    },
  });
}

let lists: Promise<{ readonly many: NotesWindow; readonly few: NotesWindow }> | undefined;

/** The comparisons share two windows: each of them takes a while to start. */
function openLists(): NonNullable<typeof lists> {
  const open = async (count: number) => openNotes(await makeNoteFolder(count));
  // The promise is stored and not its result, so a second caller shares a start that is still
  // under way. The windows open one after the other.
  lists ??= (async () => ({ many: await open(MANY), few: await open(FEW) }))();
  return lists;
}

/**
 * The folder needs at least one note, or the wait for a list item runs out.
 */
async function openNotes(userDataFolder: string): Promise<NotesWindow> {
  const { page } = await startWithSourceEditor({ userDataFolder });
  await page.getByRole('listitem').first().waitFor();
  return { page, measure: await watchMainThread(page) };
}

async function save(page: Page): Promise<void> {
  await page.keyboard.press('Control+s');
  await page.getByRole('status', { name: 'Last saved' }).waitFor();
}

// What follows runs in the page.

const TWO_FRAMES = 'new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))';

/**
 * Begins at the top each time, so every round covers the same stretch: 60 frames of 100 pixels,
 * 6,000 in all. The number of frames is written into the text when the module loads.
 */
const SCROLL_LIST = `(async () => {
  const scroller = document.querySelector('[role="list"]').parentElement;
  scroller.scrollTop = 0;
  for (let frame = 0; frame < ${FRAMES}; frame++) {
    scroller.scrollTop += 100;
    await new Promise(requestAnimationFrame);
  }
})()`;

/**
 * The area takes over the text, font and padding of the editor's field, so the browser lays out
 * much the same lines. It comes right after the field, which is hidden but stays in the page, and
 * takes the focus for the keys that follow.
 */
const PUT_BARE_AREA_IN_PLACE = `(() => {
  const source = document.querySelector('${SOURCE}');
  const { font, padding } = getComputedStyle(source);
  const area = document.createElement('textarea');
  Object.assign(area.style, { flex: 1, boxSizing: 'border-box', border: 0, resize: 'none', font, padding });
  area.spellcheck = false;
  area.value = source.value;
  source.after(area);
  source.style.display = 'none';
  area.focus();
})()`;

/**
 * Relies on the bare area still having the focus. The keys typed go away with it, so the note
 * itself is unchanged, and the empty display value gives the field back its style from the
 * stylesheet.
 */
const TAKE_BARE_AREA_AWAY = `(() => {
  document.activeElement.remove();
  document.querySelector('${SOURCE}').style.display = '';
})()`;
