import type { Page } from 'playwright-core';
import { type Program, type ProgramOptions, startProgram } from '../program';
import { waitForBridge } from '../waitForBridge';

/** Where one writes in the rich-text editor of a note. */
export const RICH_TEXT = '[data-zezar-note-editor] .wysiwyg-editor-content';

/** Notes open as Markdown in a text area from now on, also in other windows and after the next start. */
export async function chooseSourceEditor(page: Page): Promise<void> {
  await waitForBridge(page);
  if (await page.evaluate(`appBridge.settings.get('editorMode').then(({ data }) => data === 'markdown')`))
    return;
  await page.evaluate(`appBridge.settings.set('editorMode', 'markdown')`);
  // The main window reads its settings when it starts.
  await Promise.all([page.waitForEvent('load'), page.evaluate('setTimeout(() => location.reload())')]);
  await waitForBridge(page);
}

export async function startWithSourceEditor(options?: ProgramOptions): Promise<Program> {
  const program = await startProgram(options);
  await chooseSourceEditor(program.page);
  return program;
}
