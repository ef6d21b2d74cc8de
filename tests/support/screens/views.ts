import type { Page } from 'playwright-core';

/** Opens a view of the main window by its button. Until it stands, the buttons of the former one are there and can be pressed. */
export async function openView(page: Page, view: string): Promise<void> {
  await page.locator(`[data-tour="${view}"]`).click();
  await page.locator('main:not([inert])').waitFor();
}
