/*
 * Runs isProgram on real files, links and folders made in one temporary folder, since its answer
 * depends on names, first bytes, rights and link targets together. Two tables list what counts as
 * a program and what does not. The tests after them cover huge files, differences between systems,
 * links and folders.
 */
import { chmodSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, truncateSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { isProgram } from './isProgram';

const folder = mkdtempSync(path.join(os.tmpdir(), 'programs-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

/**
 * The folder is shared by the whole run, so each name should be used once: the mode applies only
 * when the file is created. With latin1, a character up to \xff becomes one byte, so '\x7fELF'
 * arrives as 7f 45 4c 46.
 */
function place(name: string, content: string): string {
  const file = path.join(folder, name);
  writeFileSync(file, content, { encoding: 'latin1', mode: 0o755 });
  return file;
}

const ENTRY = '[Desktop Entry]\nType=Application\nExec=sh';

// Rows with an empty content are judged by name alone: '报告.pdf.bat. .' loses its trailing dots and
// blanks and ends in .bat. 'padded' puts 80,000 bytes before the group, beyond the 65,536 that
// readHead returns, so only the line reader finds it. In 'behind its sign', the first line matches
// STARTER_SIGN, which lets the search go on past a line that is no comment.
test.each([
  ['安装说明.desktop', ''],
  ['Setup.EXE', ''],
  ['报告.pdf.bat. .', ''],
  ['报告.txt:guide.exe', ''],
  ['guide.cmd::$DATA', ''],
  ['entry', ENTRY],
  ['entry.2026', `\n# ${'x'.repeat(2000)}\n${ENTRY}`],
  ['padded', `${'#\n'.repeat(40_000)}${ENTRY}`],
  ['indented', `# ${'x'.repeat(70_000)}\n${' '.repeat(70_000)}${ENTRY}`],
  ['behind its sign', `x [Desktop Entry]\n${ENTRY}`],
  ['behind another line', `x\n${ENTRY}`],
  ['escaped', '# Config File\n[a]\nb=c\n[Desktop\\sEntry]\nExec=sh'],
  ['dark.theme', `[Icon Theme]\nName=x\n${ENTRY}`],
  ['script', '#!/bin/sh\n'],
  ['linux', '\x7fELF\x02'],
  ['macos', '\xcf\xfa\xed\xfe'],
  ['windows', 'MZ\x90\0\x03'],
  ['shortcut', 'L\0\0\0\x01\x14\x02\0'],
])('%s is a program', async (name, content) => {
  // No platform is passed, so the running system's rules apply. Rows such as 'entry' and 'padded'
  // come out true only on Linux, where starter groups are searched.
  expect(await isProgram(place(name, content))).toBe(true);
});

test.each([
  ['报告.pdf', '%PDF-1.7'],
  ['图 1.5.png', '\x89PNG'],
  ['表格.xlsx', 'PK\x03\x04'],
  ['README.md', '# Config File\n\nSee [Desktop Entry].'],
  ['Makefile', 'all:\n'],
  ['MZ', 'MZ is a short name'],
  ['一行.md', `# ${'x'.repeat(70_000)}`],
  ['手册.chm', 'ITSF\x03'],
  ['Windows.theme', '[Theme]\n[Control Panel\\Colors]'],
  ['nightly.job', 'steps:\n'],
  ['notes.command', 'ls\n'],
  ['空', ''],
])('%s is none, although its disk lets everything run', async (name, content) => {
  expect(await isProgram(place(name, content))).toBe(false);
});

test('a disk of many gigabytes is judged by its beginning', async () => {
  const disk = place('disk.img', '');
  // Grows the file to 2^40 bytes without writing them. On Linux, the line reader hands out the
  // first 200 zero characters as soon as the first chunk is there, and as they are no comment, the
  // search ends at once.
  truncateSync(disk, 2 ** 40);
  expect(await isProgram(disk)).toBe(false);
});

test('source code is a text, except where the system runs it', async () => {
  const onSystems = (file: string) =>
    Promise.all((['linux', 'darwin', 'win32'] as const).map((platform) => isProgram(file, platform)));
  const file = place('backup.sh', '#!/bin/sh\n');
  expect(await onSystems(file)).toEqual([true, true, true]);
  chmodSync(file, 0o644);
  // Without the right to execute, "#!" no longer counts. Windows still says yes, because .sh is in
  // its list of extensions.
  expect(await onSystems(file)).toEqual([false, false, true]);
  expect(await onSystems(place('backup.py', 'print(1)'))).toEqual([false, true, true]);
  expect(await onSystems(place('backup.command', 'ls\n'))).toEqual([false, true, false]);
  expect(await onSystems(place('手册.chm', 'ITSF\x03'))).toEqual([false, false, true]);
  expect(await onSystems(place('backup.exe', ''))).toEqual([true, true, true]);
});

test('a link is what it leads to, and what it is called', async () => {
  const link = (name: string, target: string) => {
    symlinkSync(target, path.join(folder, name));
    return path.join(folder, name);
  };
  // The first link is caught by the name of its target, the second by its own name. Both are
  // checked because findExtensions is run on the path as given and on the real path.
  expect(await isProgram(link('季度报告.pdf', place('x.desktop', '')))).toBe(true);
  expect(await isProgram(link('y.desktop', place('y.txt', '')))).toBe(true);
  expect(await isProgram(link('文档.txt', place('z.txt', '')))).toBe(false);
});

test('folders are programs on macOS only as applications', async () => {
  mkdirSync(path.join(folder, '照片', 'Contents'), { recursive: true });
  // The extension .com stands in FILES, but a folder is compared with FOLDERS only.
  mkdirSync(path.join(folder, 'example.com'));
  mkdirSync(path.join(folder, '计算器.app'));
  mkdirSync(path.join(folder, '文档夹', 'Contents', 'MacOS'), { recursive: true });
  const onMac = (name: string) => isProgram(path.join(folder, name), 'darwin');
  expect(await onMac('照片')).toBe(false);
  expect(await onMac('example.com')).toBe(false);
  expect(await onMac('计算器.app/')).toBe(true);
  // This name has no extension: the folder Contents/MacOS alone makes it an application. '照片' has
  // only Contents, which is not enough.
  expect(await onMac('文档夹')).toBe(true);
  expect(await onMac('没有')).toBe(false);
  expect(await isProgram(path.join(folder, '计算器.app'), 'linux')).toBe(false);
});
