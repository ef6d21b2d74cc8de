/*
 * Brings files from outside into the program in two ways: dropped on the note list or editor they
 * become notes, and opened in a window of their own they are edited in place. Three helpers share
 * one running program and one folder: dropping, editing Markdown, and writing on a drawing board.
 * What counts for the last two is the content on disk, which they read back after saving.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { type Program, startProgram } from '../../support/program';
import { dragFilesOver, dropFiles, openOutsideFile } from '../../support/screens/outsideFiles';

it('makes notes of dropped files, and edits a file in a window of its own', async () => {
  const program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const folder = path.join(program.userDataFolder, 'outside');
  mkdirSync(folder);
  const write = (name: string, content: string | Uint8Array) => {
    writeFileSync(path.join(folder, name), content);
    return path.join(folder, name);
  };

  // These bytes are not valid UTF-8, yet the note must show 中文, so the file's encoding has to be
  // recognised.
  await dropOnTheWindow(program, write('old.txt', Buffer.from('d6d0cec4', 'hex')), write('a.png', ''));
  await editInPlace(program, write('plan.md', '# Plan\r\n'));
  const words = { type: 'text', text: '打包', fontSize: 80, x: 100, y: 100, width: 160, height: 100 };
  const box = { type: 'rectangle', x: 0, y: 0, width: 360, height: 300 };
  // Both elements share a group and a centre: 100 + 160 / 2 = 360 / 2 = 180 across, and 100 + 100
  // / 2 = 300 / 2 = 150 down.
  const elements = [box, words].map((element, id) => ({ ...element, id: `${id}`, groupIds: ['card'] }));
  await writeOnBoard(program, write('card.excalidraw', JSON.stringify({ type: 'excalidraw', elements })));
});

async function dropOnTheWindow({ page }: Program, text: string, picture: string): Promise<void> {
  const list = page.locator('[data-note-file-drop]');
  const hint = page.getByText('松开文件，打开为新笔记');
  await page.getByRole('button', { name: '打开文件', exact: true }).waitFor();
  await list.waitFor();

  // The drag and the release are separate steps, so that the hint can be seen in between.
  const letGo = await dragFilesOver(list, [text, picture]);
  await hint.waitFor();
  await letGo();
  await page.getByText('已打开 1 个文件并保存为笔记；a.png：它不能单独成为笔记').waitFor();
  await hint.waitFor({ state: 'hidden' });
  const editor = page.locator('.ProseMirror', { hasText: '中文' });
  await editor.waitFor();

  await dropFiles(editor, [text]);
  // The `$` keeps the earlier message, which goes on about a.png, from matching.
  await page.getByText(/已打开 1 个文件并保存为笔记$/).waitFor();

  await dropFiles(editor, [path.dirname(text)]);
  await page.getByText('文件夹不能直接拖进来').waitFor();
}

async function editInPlace(program: Program, file: string): Promise<void> {
  const page = await openOutsideFile(program, file);
  // The exact name keeps 保存 from also matching 已保存.
  const press = (name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click();
  await page.getByRole('heading', { name: 'Plan' }).waitFor();
  await page.keyboard.press('Control+e');
  await page.getByRole('textbox').fill('one\n');
  await page.keyboard.press('Control+s');
  await page.getByRole('button', { name: '已保存' }).waitFor();
  // The file came with CRLF line ends, so the typed '\n' has to be saved as '\r\n'.
  expect(readFileSync(file, 'utf8')).toBe('one\r\n');

  // After a look at the preview one writes on where one was.
  await page.keyboard.press('Control+e');
  await page.getByRole('paragraph').filter({ hasText: 'one' }).waitFor();
  await page.keyboard.press('Control+e');
  await page.keyboard.type('more');
  expect(await page.getByRole('textbox').inputValue()).toBe('one\nmore');

  // Changed behind the window's back: saving must first report the conflict and leave the disk
  // alone, and only 覆盖 may replace the content.
  writeFileSync(file, 'from elsewhere');
  await page.getByRole('textbox').fill('two');
  await page.getByRole('button', { name: '关闭' }).click();
  await press('保存');
  await page.getByText('文件已在外部被修改').waitFor();
  expect(readFileSync(file, 'utf8')).toBe('from elsewhere');
  await press('覆盖');
  await expect.poll(() => readFileSync(file, 'utf8')).toBe('two');
}

async function writeOnBoard(program: Program, file: string): Promise<void> {
  const page = await openOutsideFile(program, file);
  await page.getByRole('button', { name: '编辑', exact: true }).click();
  await page.getByRole('button', { name: '已保存' }).waitFor();
  // Before any key is pressed there.
  await page.locator('canvas.interactive').dblclick();
  await page.keyboard.press('Control+A');
  await page.keyboard.type('rest');
  // Ends the text editing, so that the next shortcut reaches the board.
  await page.keyboard.press('Escape');
  await page.keyboard.press('Control+s');
  // With its quotes the word must be a whole JSON string: '打包rest' would not pass.
  await expect.poll(() => readFileSync(file, 'utf8')).toContain('"rest"');
}
