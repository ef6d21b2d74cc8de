import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Bounds } from '../../common/types/window';
import { type Program, startProgram } from '../support/program';
import { waitFor } from '../support/waitFor';

const patience = { timeout: 20_000 };

const findPage = ({ page }: Program, kind: string): Promise<Page> =>
  waitFor(`the ${kind} window`, () =>
    page
      .context()
      .pages()
      .find((candidate) => candidate.url().includes(`type=${kind}`)),
  );
const ask = (page: Page, question: string) => page.evaluate(`appBridge.window.${question}()`);

it('opens a note where it was dropped, and closes it only once it is saved', async () => {
  const program = await startProgram();
  await expect.poll(() => ask(program.page, 'isVisible'), patience).toBe(true);
  await program.page.evaluate('appBridge.createNoteWindow(7, { x: 1590, y: 990 })');
  const note = await findPage(program, 'note');
  await expect.poll(() => note.getByRole('heading').textContent(), patience).toBe('Note');
  await expect
    .poll(() => ask(note, 'getBounds'), patience)
    .toEqual({ x: 600, y: 300, width: 1000, height: 700 });

  await note.evaluate(`{ window.isSaved = false; window.__flushEditorSaves = () => window.isSaved }`);
  await expect(ask(note, 'close')).rejects.toThrow('保存失败');
  await note.evaluate('window.isSaved = true');
  await ask(note, 'close').catch(() => {}); // the page goes before the answer comes
  const isOpen = async () => program.page.evaluate('appBridge.isNoteOpenInWindow(7)');
  await expect.poll(isOpen, patience).toEqual({ success: true, isOpen: false });
});

it('shows the focus companion beside other programs, and lets it dock at the edge of the screen', async () => {
  const program = await startProgram();
  await expect.poll(() => ask(program.page, 'isFocused'), patience).toBe(true);
  await program.page.evaluate(`appBridge.focusWindow.start({ todoId: 1, title: 'Write' })`);
  const companion = await findPage(program, 'focus');
  expect(await ask(companion, 'isVisible')).toBe(false);
  await ask(program.page, 'minimize');
  await expect.poll(() => ask(companion, 'isVisible'), patience).toBe(true);
  expect(await ask(companion, 'isFocused')).toBe(false);

  const bounds = () => companion.evaluate<Bounds>('appBridge.window.getBounds()');
  const { x, y } = await bounds();
  const hold = [x + 150, y + 6] as const;
  await program.xdotool('mousemove', ...hold, 'mousedown', 1, 'sleep', 0.1);
  for (const share of [0.25, 0.5, 0.75, 1]) {
    await program.xdotool('mousemove', hold[0] + 14 * share, hold[1] + 200 * share, 'sleep', 0.05);
  }
  await program.xdotool('mouseup', 1);
  const flush = 1600 - 294;
  await expect.poll(bounds, patience).toMatchObject({ x: flush, y: y + 200 });

  await program.xdotool('mousemove', 700, 700);
  // How much a window must leave on the screen is up to the window manager.
  await expect.poll(async () => (await bounds()).x, patience).toBeGreaterThan(1550);
  await program.xdotool('mousemove', 1599, y + 250);
  await expect.poll(async () => (await bounds()).x, patience).toBe(flush);
});
