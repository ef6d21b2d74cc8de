import type { BrowserContext, Frame } from 'playwright-core';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { WhiteboardScene } from '../../../common/types/notes/whiteboard';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { waitForBridge } from '../../support/waitForBridge';

/** What stands where: in the database, in every field that a window shows, and in drafts for one that will open. */
export type Texts = ReadonlyMap<string, string>;

/** Runs in the page. A tag becomes a chip as soon as its field is left. */
const READ_CHIPS = `[...document.querySelectorAll('.MuiChip-label')].map((chip) => chip.innerText).join(' ')`;

/** Runs in the page. Dialogs and fields are named as a screen reader would. */
const READ_FIELDS = `[...document.querySelectorAll('input, textarea, [contenteditable="true"]')]
  .filter((field) => field.getClientRects().length > 0 && !field.matches('[aria-hidden], [type="checkbox"], [type="radio"]'))
  .map((field) => {
    const dialog = field.closest('[role="dialog"]');
    const title = dialog?.getAttribute('aria-label') ?? dialog?.querySelector('h1, h2, h3')?.textContent;
    const name = field.getAttribute('aria-label') || field.placeholder || field.labels?.[0]?.textContent;
    const isHidden = field.style.opacity === '0';
    return [[title, name || 'field', isHidden && 'hidden'].filter(Boolean).join(' / '), field.value ?? field.innerText];
  })
  .concat([['chips', ${READ_CHIPS}]])`;

export async function readTexts(context: BrowserContext): Promise<Texts> {
  const pages = context.pages().filter((page) => page.url().includes('/w/'));
  const main = pages.find((page) => page.url().includes('index'));
  if (!main) throw new Error('The main window is gone');
  await waitForBridge(main);
  // Editors save a moment after the last letter. A window can go at any moment.
  await Promise.all(pages.map((page) => page.evaluate('window.__flushEditorSaves?.()').catch(() => {})));
  const ask = async <Data>(request: string) =>
    (await main.evaluate<{ data: Data }>(`appBridge.${request}`)).data;
  const { notes } = await ask<{ notes: NoteRecord[] }>('notes.getAll({ limit: 10000 })');
  const todos = await ask<TodoRecord[]>('todos.getByCreatedAt()');
  const waiting = await main.evaluate<[string, string][]>(
    `Object.entries(localStorage).filter(([name]) => name.startsWith('zezar-'))`,
  );
  const fields = await Promise.all(pages.flatMap((page) => page.frames().map(readFields)));
  return new Map([
    ...notes.flatMap(({ id, title, content, tags, note_type }): [string, string][] => [
      [`note ${id}`, note_type === 'whiteboard' ? readBoard(content) : (content ?? '')],
      [`title of note ${id}`, title ?? ''],
      [`tags of note ${id}`, JSON.stringify(tags ?? '')],
    ]),
    ...todos.map(({ id, content, description }): [string, string] => [
      `todo ${id}`,
      `${content} ${description ?? ''}`,
    ]),
    ...waiting.map(([name, text]): [string, string] => [`waiting in ${name}`, text]),
    ...fields.flat(),
  ]);
}

/** The drawing around the words changes with each save. */
function readBoard(content: string | null | undefined): string {
  const { elements = [] }: Partial<WhiteboardScene> = content ? JSON.parse(content) : {};
  return elements.map(({ text }) => text ?? '').join('\n');
}

async function readFields(frame: Frame): Promise<[string, string][]> {
  const isNoteWindow = frame.url().includes('type=note');
  // So can a widget.
  const fields = await frame.evaluate<[string, string][]>(READ_FIELDS).catch(() => []);
  return fields.map(([name, text]) => [isNoteWindow ? `own window / ${name}` : name, text]);
}
