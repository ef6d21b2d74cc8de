/*
 * Runs `SystemDialogs` against fake dialog programs that give a prepared output and exit code,
 * then checks both the answer and the arguments they were called with. Each test installs the
 * programs it needs first, since the choice of program depends on what is found. Linux is covered
 * with zenity and with kdialog, macOS and Windows through their script hosts.
 */
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { FakePrograms } from '../../../../tests/desktop/support/FakePrograms';
import type { DesktopWindow } from '../../types/windows';
import { SystemDialogs } from './SystemDialogs';

let programs: FakePrograms;
let home = '';
beforeEach(() => {
  programs = new FakePrograms();
  // The home folder of the fake environment, from which the expected start folders are built.
  home = programs.env.HOME ?? '';
});
afterEach(() => programs.uninstallAll());

/**
 * Reads `programs` when called, so it works only inside a test, after `beforeEach` has run. The
 * platform is passed in, which lets one computer test all three.
 */
const create = (platform: NodeJS.Platform = 'linux') => new SystemDialogs({ platform, env: programs.env });
/**
 * Quotes, a space and a |, a line feed in the middle and one at the very end: each would break a
 * simpler way of splitting or trimming the output.
 */
const oddNames = ['/a b/"引号" \'x\'|y.md', '/换\n行.md', '/最后\n'];

describe('zenity', () => {
  test('several files with the oddest names', async () => {
    // The `(null)` entry has to be left out of the answer. The last odd name keeps its own line
    // feed, because only the one that ends the whole output is removed.
    programs.install('zenity', { output: `${oddNames.join('\x1f')}\x1f(null)\n` });
    const answer = await create().showOpenDialog({
      title: '打开 "文件"',
      defaultPath: home,
      filters: [
        { name: '笔记|文本', extensions: ['md', 'mp3'] },
        { name: '所有文件', extensions: ['*'] },
      ],
      properties: ['openFile', 'multiSelections'],
    });
    expect(answer).toEqual({ canceled: false, filePaths: oddNames });
    const args = programs.takeArguments('zenity');
    expect(args).toContain('--title=打开 "文件"');
    expect(args).toContain(`--filename=${home}/`);
    // The | in the filter's name becomes a space, as it separates name from patterns. Letters
    // match in both cases while the digit stays as it is: mp3 gives [mM][pP]3.
    expect(args).toContain('--file-filter=笔记 文本 | *.[mM][dD] *.[mM][pP]3');
    expect(args).toContain('--file-filter=所有文件 | *');
    expect(args).not.toContain('--directory');
  });

  test('a folder', async () => {
    programs.install('zenity', { output: '/a\n' });
    const answer = await create().showOpenDialog({ properties: ['openDirectory', 'createDirectory'] });
    expect(answer.filePaths).toEqual(['/a']);
    expect(programs.takeArguments('zenity')).toContain('--directory');
  });

  test('a proposed name belongs to the documents, and is not overwritten unasked', async () => {
    // Without this folder the start would fall back to the home folder.
    mkdirSync(path.join(home, 'Documents'));
    programs.install('zenity', { output: `${oddNames[0]}\n` });
    const answer = await create().showSaveDialog({ defaultPath: '-笔记 1.md' });
    expect(answer).toEqual({ canceled: false, filePath: oddNames[0] });
    const args = programs.takeArguments('zenity');
    // No such file exists, so the path is split into folder and name and joined again. The leading
    // dash does no harm, since it stands inside the value of `--filename=`.
    expect(args).toContain(`--filename=${home}/Documents/-笔记 1.md`);
    expect(args).toContain('--confirm-overwrite');
  });

  test('cancelled is not failed', async () => {
    programs.install('zenity', { exitCode: 1 });
    expect(await create().showOpenDialog({})).toEqual({ canceled: true, filePaths: [] });
    expect(await create().showSaveDialog({})).toEqual({ canceled: true });
    // The same exit code as a cancelled dialog; here the error text alone tells the two apart.
    programs.install('zenity', { exitCode: 1, errors: 'Gtk-WARNING **: cannot open display: ' });
    await expect(create().showOpenDialog({})).rejects.toThrow('cannot open display');
    // Any code but 0 and 1 is a failure.
    programs.install('zenity', { exitCode: 255, errors: 'This option is not available.' });
    await expect(create().showSaveDialog({})).rejects.toThrow('not available');
  });

  // With `defaultId` 1 and `cancelId` 0 the order is [1, 0, 2]: button 1 becomes OK, 0 the cancel
  // button and 2 an extra one. Exit code 0 gives 1. Code 1 with the extra button's label gives 2,
  // and without output it falls back to `cancelId`, 0.
  test.each([
    ['the default button', { exitCode: 0 }, 1],
    ['another button', { exitCode: 1, output: '放__弃\n' }, 2],
    ['closed', { exitCode: 1 }, 0],
  ])('a question: %s', async (_name, answer, response) => {
    // The extra label is printed as it was passed, with its underscore doubled, and must be
    // matched in that form.
    programs.install('zenity', answer);
    const buttons = ['取消', '保_存', '放_弃'];
    const box = { type: 'question', message: '保存 <笔记>？', buttons, defaultId: 1, cancelId: 0 } as const;
    expect(await create().showMessageBox(box)).toEqual({ response });
    const args = programs.takeArguments('zenity');
    expect(args).toEqual(expect.arrayContaining(['--question', '--no-markup', '--text=保存 <笔记>？']));
    expect(args).toEqual(expect.arrayContaining(['--ok-label=保_存', '--cancel-label=取消']));
  });

  // No `cancelId` is given, so it is derived from the labels: Cancel at index 1, 否 at index 0, the
  // last of three when none of them matches, and 0 when there are no buttons.
  test.each([
    [['删除', 'Cancel'], 1],
    [['否', '是'], 0],
    [['A', 'B', 'C'], 2],
    [[], 0],
  ])('closing a box with the buttons %j presses none that acts', async (buttons, response) => {
    programs.install('zenity', { exitCode: 1 });
    expect(await create().showMessageBox({ message: '', buttons })).toEqual({ response });
  });

  test('belongs to its window', async () => {
    programs.install('zenity');
    const getNativeHandle = vi.fn(async () => 4711);
    const dialogs = new SystemDialogs({ platform: 'linux', env: programs.env, getNativeHandle });
    // The id is enough, because the window is merely passed on to `getNativeHandle`.
    const window = { id: 1 } as DesktopWindow;
    await dialogs.showMessageBox({ message: '' }, window);
    expect(getNativeHandle).toHaveBeenCalledWith(window);
    expect(programs.takeArguments('zenity')).toEqual(expect.arrayContaining(['--modal', '--attach=4711']));
  });
});

describe('kdialog stands in for zenity', () => {
  test('files', async () => {
    // The output holds addresses: %23 stands for a # and %0A for a line feed within a name, while
    // the bare line feed separates the two files.
    programs.install('kdialog', { output: 'file:///a b/中%231.md\nfile:///x%0Ay\n' });
    const options = {
      filters: [{ name: '笔记', extensions: ['md'] }],
      properties: ['multiSelections'],
    } as const;
    expect((await create().showOpenDialog(options)).filePaths).toEqual(['/a b/中#1.md', '/x\ny']);
    expect(programs.takeArguments('kdialog')).toEqual(
      expect.arrayContaining(['--getopenurl', `${home}/`, '笔记 (*.md)', '--multiple', '--separate-output']),
    );
  });

  // With `defaultId` 1, exit code 0 means B and 1 means A. Four buttons make a menu, whose printed
  // tag is the index itself. `cancelId` 7 belongs to no button, so a 7 can only come from the
  // fallback for a closed box.
  test.each([
    [['A', 'B'], { exitCode: 0 }, 1],
    [['A', 'B'], { exitCode: 1 }, 0],
    [['A', 'B'], { exitCode: 2 }, 7],
    [['A', 'B', 'C', 'D'], { output: '3\n' }, 3],
    [['A', 'B', 'C', 'D'], { exitCode: 1 }, 7],
  ])('of the buttons %j, answer %j', async (buttons, answer, response) => {
    programs.install('kdialog', answer);
    const box = { message: 'a < b\nC:\\new', buttons, defaultId: 1, cancelId: 7 };
    expect(await create().showMessageBox(box)).toEqual({ response });
    // The & of `&lt;` is not escaped twice, the backslash is doubled and the line feed has become
    // a `<br>`.
    expect(programs.takeArguments('kdialog')).toContain('<qt>a &lt; b<br>C:\\\\new</qt>');
  });
});

// Both scripts answer with a JSON list; the Windows one wraps it in base64.
test.each([
  ['darwin', 'osascript', (answer: unknown) => JSON.stringify(answer)],
  ['win32', 'powershell.exe', (answer: unknown) => Buffer.from(JSON.stringify(answer)).toString('base64')],
] as const)('%s: a script asks and answers', async (platform, program, encode) => {
  programs.install(program, { output: `${encode(oddNames)}\n` });
  expect((await create(platform).showOpenDialog({})).filePaths).toEqual(oddNames);
  // An empty list is how a script reports a cancelled dialog, with exit code 0.
  programs.install(program, { output: encode([]) });
  expect((await create(platform).showSaveDialog({})).canceled).toBe(true);
  programs.install(program, { output: encode([1]) });
  expect(await create(platform).showMessageBox({ message: '', buttons: ['A', 'B'] })).toEqual({
    response: 1,
  });
  programs.install(program, { exitCode: 1, errors: 'no screen' });
  await expect(create(platform).showOpenDialog({})).rejects.toThrow('no screen');
});

// Nothing is installed here, so the search for a program fails. `showOpenDialog` passes that on,
// while `showErrorBox` falls back to the terminal.
test('without any of them it says what to install, and an error still reaches the user', async () => {
  await expect(create().showOpenDialog({})).rejects.toThrow('zenity');
  // Mocked so that the text stays out of the test output, and restored below for whatever runs
  // next.
  const write = vi.spyOn(process.stderr, 'write').mockReturnValue(true);
  await create().showErrorBox('标题', '内容');
  expect(write).toHaveBeenCalledWith('标题\n内容\n');
  write.mockRestore();
});
