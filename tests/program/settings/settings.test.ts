/*
 * Checks the settings in one program with a Chinese interface: sections open without errors, the
 * names on the pages and the search keywords agree in both directions, a search leads to its row,
 * and the controls of `EFFECTS` do something. The tests share `program` and run in order, so what
 * one changes is there for the next. Those that switch to English therefore switch back at their
 * end, since later ones look for Chinese names.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Locator } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { SETTINGS_SEARCH_KEYWORDS } from '../../../src/settings/search/keywords';
import { SETTINGS_SECTIONS } from '../../../src/settings/sections';
import { removeFolder } from '../../support/cleanUp';
import { type Program, startProgram } from '../../support/program';
import { findUnknownNames, openSettingsTab, readNames, settingRow } from '../../support/screens/settings';
import { EFFECTS } from './effects';

/** What has further fields with a certain choice. */
const CHOICES_WITH_MORE: Readonly<Record<string, readonly (readonly [field: string, choice: string])[]>> = {
  AI: [
    ['AI 提供商', '自定义'],
    ['搜索服务商', '自定义端点'],
  ],
};

let program: Program;

beforeAll(async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-settings-'));
  // With `XDG_CONFIG_HOME` in the temporary folder, the autostart entry that `EFFECTS` counts
  // lands there and not in the configuration of whoever runs the tests.
  const env = { LANGUAGE: 'zh_CN', LANG: 'zh_CN.UTF-8', XDG_CONFIG_HOME: folder };
  program = await startProgram({ userDataFolder: folder, env });
});

// The program stops first, since it could still write to the folder while that is being removed.
afterAll(async () => {
  await program.stop();
  await removeFolder(program.userDataFolder);
});

it('opens every section without an error', async () => {
  const { page } = program;
  const errors: string[] = [];
  // Both listeners are there before the first section opens: one hears uncaught exceptions, the
  // other what is logged as an error.
  page.on('pageerror', ({ message }) => errors.push(message));
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
  for (const { name } of SETTINGS_SECTIONS) {
    await openSettingsTab(page, name);
    await page.evaluate('appBridge.system.getPlatform()'); // What the section has asked for comes first.
  }
  // Matches a name such as `MIT 12 个`. Waiting for it lets the section that was opened last load
  // its list before the errors are compared.
  await page.getByRole('button', { name: /^MIT \d+ 个$/ }).waitFor();
  expect(errors).toEqual([]);
});

it('finds every name on every page, and knows none that has gone', async () => {
  const { page } = program;
  for (const { id, name } of SETTINGS_SECTIONS) {
    const panel = await openSettingsTab(page, name);
    // Some fields appear only after a certain choice, so the choices are made before names are
    // read. A section without an entry has nothing to choose.
    for (const [field, choice] of CHOICES_WITH_MORE[name] ?? []) {
      await panel.getByRole('combobox', { name: field }).click();
      await page.getByRole('option', { name: choice }).click();
    }
    // The keyword that is the section's own name is not expected among the names inside the panel.
    const known = (SETTINGS_SEARCH_KEYWORDS[id] ?? []).filter(([label]) => label !== name);
    let names: readonly string[] = [];
    // Reads the page anew at each poll and leaves the last reading in `names`, which the check in
    // the other direction then uses. The third item of a keyword is its name on the page; without
    // one the label counts.
    const findGone = async () => {
      names = await unfoldNames(panel);
      return known.filter(([label, , nameOnPage = label]) => !names.includes(nameOnPage));
    };
    await expect.poll(findGone, { message: name }).toEqual([]); // Some rows wait for the core's answer.
    expect(await findUnknownNames(page, names, name), name).toEqual([]);
  }
});

/**
 * Runs again with each poll, so it looks at the state of the panel before it clicks and can start
 * from a page that is already unfolded.
 */
async function unfoldNames(panel: Locator): Promise<readonly string[]> {
  const folded = panel.locator('button[aria-expanded="false"]');
  // A clicked button no longer matches `folded`, but what it opens may contain further folded
  // ones, so the count is taken anew until it is 0.
  while ((await folded.count()) > 0) await folded.first().click();
  const texture = panel.getByRole('button', { name: '材质纹理' });
  if (await texture.isVisible()) await texture.click();
  const names = await readNames(panel);
  // The offline and the cloud choice show different fields, so the names are read once under each
  // and joined; names that both show occur twice.
  const choice = panel.getByRole('button', { name: /^本机离线/ });
  if (!(await choice.isVisible())) return names;
  await choice.click();
  await panel.getByLabel('识别语言').waitFor();
  names.push(...(await readNames(panel)));
  // Goes back to the cloud choice, so that the next poll reads the same two states in the same
  // order.
  await panel.getByRole('button', { name: /^云端识别/ }).click();
  return names;
}

it('finds the names of English pages, too, and leads to their rows', async () => {
  const { page } = program;
  const search = page.getByRole('combobox', { name: '搜索设置' });
  await (await openSettingsTab(page, '通用')).getByRole('button', { name: 'English' }).click();
  for (const { name } of SETTINGS_SECTIONS) {
    const names = await readNames(await openSettingsTab(page, name));
    expect(await findUnknownNames(page, names, name), name).toEqual([]);
  }
  // Typed in lower case, though the row is called `Hidden Mode`.
  await search.fill('hidden mode');
  await page.keyboard.press('Enter');
  await settingRow(page.getByRole('tabpanel'), 'Hidden Mode').waitFor();
  await (await openSettingsTab(page, '通用')).getByRole('button', { name: '简体中文' }).click();
});

it('leads from a word to its row, which says what this computer cannot do', async () => {
  const { page } = program;
  await openSettingsTab(page, '关于');
  // The word is not part of the label 隐藏模式, so a match on labels alone would not lead there.
  await page.getByRole('combobox', { name: '搜索设置' }).fill('隐私');
  await page.keyboard.press('Enter');
  const row = settingRow(page.getByRole('tabpanel'), '隐藏模式');
  await row.getByText('当前系统不支持').waitFor();
  expect(await row.getByRole('switch').isDisabled()).toBe(true);
});

it('changes the language of the whole window and keeps what is typed', async () => {
  const { page } = program;
  const panel = await openSettingsTab(page, '通用');
  const search = page.getByRole('combobox', { name: '搜索设置' });
  // A space is enough to notice a reload: an input that was built anew would be empty.
  await search.fill(' ');
  await panel.getByRole('button', { name: 'English' }).click();
  await page.getByRole('navigation').getByRole('button', { name: 'Settings' }).waitFor();
  await panel.getByText('Not available on this system').waitFor();
  expect(await search.inputValue()).toBe(' ');
  await panel.getByRole('button', { name: '简体中文' }).click();
  await page.getByRole('navigation').getByRole('button', { name: '设置' }).waitFor();
});

it.each(EFFECTS)('$tab: $control takes effect', async ({ tab, change, effect, becomes }) => {
  // `change` happens once, but `effect` is repeated until it fits, so whatever it creates may be
  // created more than once.
  await change(await openSettingsTab(program.page, tab), program);
  await expect.poll(() => effect(program)).toEqual(becomes);
});
