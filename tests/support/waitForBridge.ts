import type { Page } from 'playwright-core';

/** The condition has to be a function: the pages' policy refuses to run a text when it is asked a second time. */
export async function waitForBridge(page: Page): Promise<void> {
  await page.waitForFunction(() => 'appBridge' in globalThis);
}
