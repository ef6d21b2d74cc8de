/*
 * Opens real system dialogs on the current desktop and operates them with key presses from
 * xdotool. Each test starts a dialog without awaiting it, lets `press` find it by its title and
 * send the keys, and only then awaits the answer. Awaiting earlier would block, as nobody would
 * press a key. The titles differ from test to test, so that `press` can tell the windows apart.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { SystemDialogs } from '../../core/shell/desktop/dialogs/SystemDialogs';
import type { DesktopWindow } from '../../core/shell/types';
import { currentDesktop } from '../support/desktop';
import { waitFor } from '../support/waitFor';

const folder = mkdtempSync(path.join(tmpdir(), '文件 '));
/**
 * The names hold characters that a list of paths could split or quote wrongly: a bar, both quotes,
 * a space and a line break. The ending `.MD` must match the filter `md` as well.
 */
const files = ['a|b.md', '"引号" \'x\'.MD', '换\n行.md'].map((name) => path.join(folder, name));
// The `.txt` file must be missing from the answer, which shows that the filter works.
for (const file of [...files, path.join(folder, 'other.txt')]) writeFileSync(file, '');
afterAll(() => rmSync(folder, { recursive: true, force: true }));

const filters = [{ name: '笔记', extensions: ['md'] }];

/** Waits until a dialog has the focus and presses keys in it. Answers the number of its window. */
async function press(title: string, ...keys: string[]): Promise<number> {
  const { xdotool } = currentDesktop();
  const window = await waitFor(`the dialog ${title}`, async () => {
    // xdotool fails while no window is active; the empty name then just makes `waitFor` ask again.
    const answer = await xdotool('getactivewindow', 'getwindowname').catch(() => '');
    return answer === title ? Number(await xdotool('getactivewindow')) : undefined;
  });
  // Each key comes 0.3 seconds after the one before, which gives the dialog time to react, for
  // instance to open a question.
  for (const key of keys) await xdotool('sleep', 0.3, 'key', key);
  return window;
}

test('the user chooses all files that the filter shows', async () => {
  const options = { title: '选择', defaultPath: folder, filters, properties: ['multiSelections'] } as const;
  const answer = new SystemDialogs().showOpenDialog(options);
  await press('选择', 'ctrl+a', 'Return');
  expect([...(await answer).filePaths].sort()).toEqual([...files].sort());
});

test('the proposed name is saved; one that exists only after a question', async () => {
  const dialogs = new SystemDialogs();
  const proposed = path.join(folder, '新 笔记.md');
  const saved = dialogs.showSaveDialog({ title: '导出', defaultPath: proposed, filters });
  await press('导出', 'Return');
  expect(await saved).toEqual({ canceled: false, filePath: proposed });

  const refused = dialogs.showSaveDialog({ title: '覆盖', defaultPath: files[0], filters });
  // The file exists, so Return leads to the question; the first Escape declines it and the second
  // closes the dialog itself.
  await press('覆盖', 'Return', 'Escape', 'Escape');
  expect(await refused).toEqual({ canceled: true });
});

// The last column is an index into `buttons`: Return takes `defaultId` 1, Escape gives `cancelId`
// 0, and the third button, 2, is reached by going backwards with Shift+Tab.
test.each([
  ['the default button', ['Return'], 1],
  ['closed', ['Escape'], 0],
  ['a further button', ['shift+Tab', 'shift+Tab', 'Return'], 2],
])('a message box: %s', async (_name, keys, response) => {
  const buttons = ['取消', '保存', '不保存'];
  const box = { type: 'question', message: '保存？', buttons, defaultId: 1, cancelId: 0 } as const;
  const answer = new SystemDialogs().showMessageBox({ ...box, title: '问题' });
  await press('问题', ...keys);
  expect(await answer).toEqual({ response });
});

test('a locale that is not installed does not keep Chinese dialogs away', async () => {
  const env = { ...process.env, LANG: 'zh_XX.UTF-8', LC_ALL: '' };
  const answer = new SystemDialogs({ env }).showMessageBox({
    title: '中文',
    message: '中文',
    buttons: ['好'],
  });
  // `press` goes on only when the window's name is exactly this title, so garbled Chinese would
  // end the test here.
  await press('中文', 'Return');
  expect(await answer).toEqual({ response: 0 });
});

test('a dialog stays in front of its window', async () => {
  const parentAnswer = new SystemDialogs().showMessageBox({ title: 'parent', message: '' });
  // Without keys, `press` only waits for the focus and answers the window number, which the child
  // dialog then gets as its parent.
  const parent = await press('parent');
  const dialogs = new SystemDialogs({ getNativeHandle: () => parent });
  const answer = dialogs.showMessageBox({ title: 'child', message: '' }, {} as DesktopWindow);
  const child = await press('child');
  const properties = execFileSync('xprop', ['-id', String(child)], { encoding: 'utf8' });
  // xprop prints window numbers in hexadecimal, xdotool in decimal.
  expect(properties).toContain(`window id # 0x${parent.toString(16)}`);
  expect(properties).toContain('_NET_WM_STATE_MODAL');
  await press('child', 'Return');
  await answer;
  // The child is closed first, because a modal dialog keeps keys from its parent.
  await press('parent', 'Return');
  await parentAnswer;
});
