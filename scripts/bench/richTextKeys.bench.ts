/*
 * Measures what one key costs the main thread in the program's rich-text editor, against a plain
 * Tiptap editor with the same document. Both sides share one page and one measuring function. The
 * bare editor is bundled here, loaded into the page once, and then shown and removed around each
 * of its measurements, so the two take turns in the same place. Typing itself is the same code for
 * both.
 */
import { build } from 'esbuild';
import { startProgram } from '../../tests/support/program';
import { RICH_TEXT } from '../../tests/support/screens/editors';
import { inProject } from '../paths.mjs';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const KEYS = 40;

const section = (number: number) =>
  `## Section ${number}\n\n${'We discussed the plan for the **editor**. 会议记录：下周完成设计。'.repeat(3)}\n\n` +
  '- first thing to do\n- 第二件事\n\n';

/** 200 KB. */
const LONG_TEXT = Array.from({ length: 700 }, (_, number) => section(number)).join('');

/** As fast as people type, so that writing the Markdown, the drafts and the saves count as well. */
compare('A key typed into a rich text of 200 KB', {
  unit: 'µs',
  rounds: 3,
  prepare: async () => {
    const { page } = await startProgram({ userDataFolder: await makeNoteFolder(1, LONG_TEXT) });
    await page.getByRole('listitem').click();
    await page.locator(RICH_TEXT).waitFor();
    // This only defines showBareEditor on the window. The editor itself is built anew in each
    // round, from what the program's editor holds by then.
    await page.evaluate(await bundleBareEditor());
    const measure = await watchMainThread(page);
    const typeInMiddle = async () => {
      // Section 350 of 700 is the middle of the text. While the bare editor is shown, the hidden
      // one still has the same heading in the document, so without :visible the click could go to
      // the wrong paragraph.
      await page.locator('h2:text-is("Section 350") + p:visible').click();
      // Lets the work that the click causes pass before the measurement begins.
      await page.waitForTimeout(500);
      // 40 keys at 100 ms apart take about four seconds, but only the busy time counts: 80,000 µs
      // in all would give 2000 µs a key.
      return (await measure(() => page.keyboard.type('a'.repeat(KEYS), { delay: 100 }))) / KEYS;
    };
    return {
      program: {
        name: 'rich-text editor',
        measure: async () => {
          const time = await typeInMiddle();
          // Saves that are still waiting would otherwise run during the baseline's turn and be
          // counted there.
          await page.evaluate('__flushEditorSaves()');
          return time;
        },
      },
      baseline: {
        name: 'bare starter kit',
        measure: async () => {
          await page.evaluate('showBareEditor()');
          const time = await typeInMiddle();
          await page.evaluate('removeBareEditor()');
          return time;
        },
      },
    };
  },
});

/** Runs in the page: the same document in the same place, in an editor with nothing of the program's. */
const BARE_EDITOR = `
  import { Editor } from '@tiptap/core';
  import { StarterKit } from '@tiptap/starter-kit';

  window.showBareEditor = () => {
    const text = document.querySelector('${RICH_TEXT}');
    const scroller = text.closest('[data-zezar-scroll-source]');
    const { font, padding } = getComputedStyle(text);
    const element = document.createElement('div');
    Object.assign(element.style, { flex: 1, minHeight: 0, overflowY: 'auto', font, padding });
    scroller.after(element);
    scroller.style.display = 'none';
    const editor = new Editor({ element, extensions: [StarterKit], content: text.editor.getHTML() });
    window.removeBareEditor = () => {
      editor.destroy();
      element.remove();
      scroller.style.display = '';
    };
  };
`;

async function bundleBareEditor(): Promise<string> {
  // The source comes from a string and has no path, so esbuild needs a folder from which to look
  // up the two packages.
  const stdin = { contents: BARE_EDITOR, resolveDir: inProject() };
  // Nothing is written to disk; the bundle comes back in memory as text.
  const { outputFiles } = await build({ stdin, bundle: true, minify: true, write: false });
  return outputFiles.map(({ text }) => text).join('');
}
