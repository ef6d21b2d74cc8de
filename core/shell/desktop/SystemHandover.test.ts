import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, beforeEach, describe, expect, test } from 'vitest';
import { FakePrograms } from '../../../tests/desktop/support/FakePrograms';
import { SystemHandover } from './SystemHandover';

const folder = mkdtempSync(path.join(os.tmpdir(), 'handover-'));
const file = path.join(folder, '笔记, "1" & \'2\'.md');
writeFileSync(file, '');
afterAll(() => rmSync(folder, { recursive: true, force: true }));

let programs: FakePrograms;
beforeEach(() => {
  programs = new FakePrograms();
});
afterEach(() => programs.uninstallAll());

const create = (platform: NodeJS.Platform) => new SystemHandover({ platform, env: programs.env });

describe('web addresses', () => {
  test.each([
    ['linux', 'xdg-open', []],
    ['darwin', 'open', []],
    ['win32', 'rundll32.exe', ['url.dll,FileProtocolHandler']],
  ] as const)('%s: in one piece, whatever they hold', async (platform, program, before) => {
    programs.install(program);
    await create(platform).openExternal('https://example.org/?a=1&b="x y"#中');
    const address = 'https://example.org/?a=1&b=%22x%20y%22#%E4%B8%AD';
    expect(programs.takeArguments(program)).toEqual([...before, address]);
    await create(platform).openExternal('mailto:a@example.org?subject="x" y');
    expect(programs.takeArguments(program)?.at(-1)).toBe('mailto:a@example.org?subject=%22x%22%20y');
  });

  test.each(['file:///etc/passwd', 'javascript:alert(1)', 'ms-settings:x', '--help'])(
    'refuses %s',
    async (address) => {
      programs.install('xdg-open');
      await expect(create('linux').openExternal(address)).rejects.toThrow();
      expect(programs.takeArguments('xdg-open')).toBeUndefined();
    },
  );

  test('says when nothing opens them', async () => {
    await expect(create('linux').openExternal('https://example.org')).rejects.toThrow('xdg-open');
    programs.install('xdg-open', { exitCode: 3 });
    await expect(create('linux').openExternal('https://example.org')).rejects.toThrow('https://example.org');
  });
});

test('files open with their program, and a failure is told in words', async () => {
  programs.install('xdg-open');
  expect(await create('linux').openPath(file)).toBe('');
  expect(programs.takeArguments('xdg-open')).toEqual([file]);

  expect(await create('linux').openPath(`${file}.gone`)).toContain('no such file');
  expect(programs.takeArguments('xdg-open')).toBeUndefined();

  programs.install('xdg-open', { exitCode: 4 });
  expect(await create('linux').openPath(file)).toContain(file);
});

describe('an item in its folder', () => {
  test('Linux: the file manager selects it', async () => {
    programs.install('dbus-send');
    await create('linux').showItemInFolder(file);
    const address = programs.takeArguments('dbus-send')?.find((arg) => arg.startsWith('array:string:'));
    expect(address).toMatch(/^array:string:file:\/\/\/[^, "]+$/);
    expect(decodeURIComponent(address ?? '')).toBe(`array:string:file://${file}`);
  });

  test.each([['no message bus'], ['a file manager that cannot']])(
    'Linux: %s, so the folder opens',
    async (name) => {
      if (name !== 'no message bus') programs.install('dbus-send', { exitCode: 1 });
      programs.install('xdg-open');
      await create('linux').showItemInFolder(file);
      expect(programs.takeArguments('xdg-open')).toEqual([folder]);
    },
  );

  test('Windows: its program is content although it says otherwise', async () => {
    programs.install('explorer.exe', { exitCode: 1 });
    await create('win32').showItemInFolder(file);
    expect(programs.takeArguments('explorer.exe')).toEqual([`/select,"${file}"`]);
  });
});

test('only Windows has the settings pages', async () => {
  programs.install('rundll32.exe');
  expect(await create('win32').openSettingsPage('startup-apps')).toBe('done');
  expect(programs.takeArguments('rundll32.exe')?.at(-1)).toBe('ms-settings:startupapps');
  expect(await create('linux').openSettingsPage('startup-apps')).toBe('unsupported');
});
