import type { Locator, Page } from 'playwright-core';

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
