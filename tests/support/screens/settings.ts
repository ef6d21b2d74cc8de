import type { Locator, Page } from 'playwright-core';
import { OTHER_LABELS } from '../../../src/settings/search/rowNames';

/** Opens a section of the settings by its name, as a user would. Answers its panel once that is drawn. */
export async function openSettingsTab(page: Page, name: string): Promise<Locator> {
  const sections = page.getByRole('tablist', { name: '设置分类' });
  if (!(await sections.isVisible())) await page.locator('[data-tour="settings"]').click();
  await sections.getByRole('tab', { name, exact: true }).click();
  const panel = page.getByRole('tabpanel', { name, exact: true });
  await panel.locator('> * > :visible').first().waitFor();
  return panel;
}

/** The row of a panel that carries the label. */
export function settingRow(panel: Locator, label: string): Locator {
  return panel.locator(`[data-setting-label="${label}"]`);
}

interface Row {
  getAttribute(name: string): string | null;
}

/** The names of all rows, fields and headings in a panel. */
export async function readNames(panel: Locator): Promise<string[]> {
  // At one moment: rows can come between them while they are read.
  const labels = await panel
    .locator('[data-setting-label]')
    .evaluateAll((rows: Row[]) => rows.map((row) => row.getAttribute('data-setting-label')));
  const others = await panel.locator(OTHER_LABELS).allTextContents();
  return [...labels.map(String), ...others.map((text) => text.trim())];
}

/** Stand like names, but name no setting: hints, an empty list. */
const NO_SETTINGS =
  /^(\u200b?|使用说明|Usage Instructions|重要提示|Important Notes|让声音，成为文字。)$|^还没有/;

/** Those that the search of the settings doesn't find in their section. */
export async function findUnknownNames(
  page: Page,
  names: readonly string[],
  section: string,
): Promise<string[]> {
  const search = page.getByRole('combobox', { name: '搜索设置' });
  const unknown: string[] = [];
  for (const name of new Set(names)) {
    if (NO_SETTINGS.test(name)) continue;
    await search.fill(name.replace(/^\d|（.*$/g, '')); // without a step's number and an explanation
    const results = await page.getByRole('option').allInnerTexts();
    if (!results.some((result) => result.endsWith(section))) unknown.push(name);
  }
  await search.fill('');
  return unknown;
}
