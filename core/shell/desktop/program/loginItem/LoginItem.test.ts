/*
 * Runs the Linux and Windows login items without touching the real session: the Linux one writes
 * into a temporary home folder, the Windows one talks to a Map that plays the registry tool. Both
 * tests lead one item through enabling, being switched off from outside, enabling again and
 * disabling. The steps build on each other, so their order matters.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterAll, expect, test } from 'vitest';
import type { CommandResult } from '../runCommand';
import { SystemFolders } from '../SystemFolders';
import { LinuxLoginItem } from './LinuxLoginItem';
import { WindowsLoginItem } from './WindowsLoginItem';

const home = mkdtempSync(path.join(os.tmpdir(), 'login-item-'));
afterAll(() => rmSync(home, { recursive: true, force: true }));

test('Linux: an entry that the desktop starts as it was meant, and that the user can switch off there', async () => {
  const item = new LinuxLoginItem(new SystemFolders({ platform: 'linux', env: { HOME: home }, argv: [] }));
  const file = path.join(home, '.config/autostart/zezar.desktop');
  expect(await item.isEnabled()).toBe(false);

  await item.enable(['/opt/a b/node', '100% "$HOME"\\x.js']);
  expect(await item.isEnabled()).toBe(true);
  const entry = readFileSync(file, 'utf8');
  // In the second argument each quote, dollar sign and backslash first gets a backslash, then the
  // percent sign and all backslashes are doubled. So a quote ends up behind two backslashes, and
  // the single backslash becomes four.
  expect(entry).toContain('Exec="/opt/a b/node" "100%% \\\\"\\\\$HOME\\\\"\\\\\\\\x.js"\n');

  for (const mark of ['Hidden=true', 'X-GNOME-Autostart-enabled=false']) {
    writeFileSync(file, `${entry}${mark}\n`);
    expect(await item.isEnabled(), mark).toBe(false);
  }
  await item.enable(['/opt/node']);
  expect(await item.isEnabled()).toBe(true);
  await item.disable();
  // A second call must pass although the file has already gone.
  await item.disable();
  expect(await item.isEnabled()).toBe(false);
});

test('Windows: the user can switch the entry off in the Task Manager, and on again here', async () => {
  const registry = new Map<string, string>();
  const item = new WindowsLoginItem(
    async (_program, [verb, key = '', , , ...rest]): Promise<CommandResult> => {
      const output = registry.get(key);
      // The pattern above skips the value's name, so `rest` begins at '/t': index 1 is the type
      // and index 3 the command line.
      if (verb === 'add') registry.set(key, `${rest[1]}    ${rest[3]}`);
      else if (output === undefined) return { exitCode: 1, output: '', errors: 'not found' };
      if (verb === 'delete') registry.delete(key);
      return { exitCode: 0, output: output ?? '', errors: '' };
    },
  );
  expect(await item.isEnabled()).toBe(false);

  await item.enable(['C:\\Program Files\\node.exe', 'D:\\']);
  const [[run, line] = []] = registry;
  expect(run).toMatch(/CurrentVersion\\Run$/);
  expect(line).toContain('"C:\\Program Files\\node.exe" "D:\\\\"');
  expect(await item.isEnabled()).toBe(true);

  const approved = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\StartupApproved\\Run';
  // The first byte is 03, and its odd second digit means switched off.
  registry.set(approved, '    Zezar    REG_BINARY    030000008A2B');
  expect(await item.isEnabled()).toBe(false);
  // Enabling must also remove that mark, or the next answer would still be false.
  await item.enable(['C:\\node.exe']);
  expect(await item.isEnabled()).toBe(true);
  await item.disable();
  expect(await item.isEnabled()).toBe(false);
});
