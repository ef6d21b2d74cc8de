/*
 * Checks, in a temporary folder, when the extension's copy is made and renewed, and how browsers
 * are found and started. Platform, environment and file check are passed in, so each system's
 * rules run on any machine.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { detectBrowsers, openExtensionsPage } from './browsers';
import { prepareExtensionDir, renewExtensionDir } from './prepareExtensionDir';

it('refreshes the copy after an update and deletes nothing in it', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-extension-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const source = path.join(folder, 'source');
  mkdirSync(source);
  writeFileSync(path.join(source, 'manifest.json'), '{"version":"2"}');
  renewExtensionDir(folder, '1.0', source);
  // Renewing touches only a copy that exists; the first one is made by prepareExtensionDir.
  expect(existsSync(path.join(folder, 'browser-extension'))).toBe(false);
  const copy = prepareExtensionDir(folder, '1.0', source);
  const read = (name: string) => readFileSync(path.join(copy, name), 'utf8');
  for (const name of ['manifest.json', 'old.js']) writeFileSync(path.join(copy, name), 'old');

  prepareExtensionDir(folder, '1.0', source);
  // Same version and same source, so the altered copy stays.
  expect(read('manifest.json')).toBe('old');
  renewExtensionDir(folder, '1.1', source);
  expect(['manifest.json', 'old.js'].map(read)).toEqual(['{"version":"2"}', 'old']);
  // The files can change between two versions, too.
  writeFileSync(path.join(source, 'old.js'), 'new');
  prepareExtensionDir(folder, '1.1', source);
  expect(read('old.js')).toBe('new');
  // The target lies below a file, where no folder can be made, so the source itself is the answer.
  expect(prepareExtensionDir(path.join(copy, 'old.js'), '1.1', source)).toBe(source);
});

it.each([
  ['darwin', { HOME: '/Users/a' }, '/Users/a/Applications/Arc.app', 'arc'],
  ['win32', { LOCALAPPDATA: 'C:\\a' }, 'C:\\a\\Microsoft\\Edge\\Application\\msedge.exe', 'edge'],
  ['linux', { PATH: '/bin:/opt' }, '/opt/chromium-browser', 'chromium'],
] as const)('finds a browser on %s', (platform, env, launch, id) => {
  // Exactly one path exists in each row. On Linux, 'chromium' is sought in both folders before
  // 'chromium-browser' is found.
  expect(detectBrowsers(platform, env, (file) => file === launch)).toMatchObject([{ id, launch }]);
});

it('fails when the browser does not start', async () => {
  const browser = { id: 'a', name: 'A', url: 'chrome://extensions', launch: '/nowhere/browser' };
  await expect(openExtensionsPage(browser, 'linux')).rejects.toThrow('ENOENT');
});
