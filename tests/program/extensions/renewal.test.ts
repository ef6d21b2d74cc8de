/*
 * Checks in a real browser that a loaded extension takes over its changed files when its popup
 * closes. The test changes a copy of the extension on disk, raises the number in its version file,
 * and opens and closes the popup before and after. What is running is read through the service
 * worker, from the extension's storage and from a global that the new code sets.
 */
import { appendFileSync, cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { chromium } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { findBrowser } from '../../../core/shell/thread/browser/findBrowser.mjs';
import { inProject } from '../../../scripts/paths.mjs';
import { waitFor } from '../../support/waitFor';

it('gives the browser the new extension when its popup is closed, and not before', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-renewal-'));
  // Runs after the browser has closed, because Vitest calls these callbacks in reverse order; the
  // profile lies in this folder.
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const [extension, profile] = [path.join(folder, 'extension'), path.join(folder, 'profile')];
  cpSync(inProject('extensions', 'chrome-clipper'), extension, { recursive: true });
  const setVersion = (version: string) =>
    writeFileSync(path.join(extension, '.zezar-installed-version'), version);
  setVersion('1');
  // Only with this switch does a browser load an extension again that is no part of a store.
  mkdirSync(path.join(profile, 'Default'), { recursive: true });
  const preferences = { extensions: { ui: { developer_mode: true } } };
  writeFileSync(path.join(profile, 'Default/Preferences'), JSON.stringify(preferences));
  // Headless mode comes from the argument instead of Playwright's option, and Playwright's own
  // `--disable-extensions` is left out, as it would keep the extension from loading.
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: findBrowser(),
    headless: false,
    args: ['--headless=new', `--load-extension=${extension}`],
    ignoreDefaultArgs: ['--disable-extensions'],
  });
  onTestFinished(() => browser.close());
  // Looks the worker up anew each time, since a reload replaces it and the old handle can no
  // longer be used.
  const findWorker = () => waitFor('the worker', () => browser.serviceWorkers()[0]);
  const worker = await findWorker();
  const version = async () => (await findWorker()).evaluate("chrome.storage.local.get('running')");
  await expect.poll(version).toEqual({ running: '1' });

  const openAndClose = async () => {
    const popup = await browser.newPage();
    await popup.goto(new URL('popup.html', worker.url()).href);
    await popup.getByText('Zezar').first().waitFor();
    // The same worker is still there while the popup is open. In the second round this holds
    // although version 2 already lies on disk.
    expect(browser.serviceWorkers()).toContain(worker);
    await popup.close();
  };
  await openAndClose();
  // The code changes before the version does, so that version 2 can't be noticed while the old
  // code is still in the file.
  appendFileSync(path.join(extension, 'background.js'), '\nglobalThis.isNew = true;\n');
  setVersion('2');
  await openAndClose();
  await expect.poll(async () => (await findWorker()).evaluate('globalThis.isNew')).toBe(true);
  await expect.poll(version).toEqual({ running: '2' });
});
