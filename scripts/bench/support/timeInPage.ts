import type { Page } from 'playwright-core';

/** How many milliseconds a script takes in the main window, beginning in the notes view with a core that is idle. */
export async function timeFromNotesView(page: Page, script: string): Promise<number> {
  await page.locator('[data-tour="notes"]').click();
  await page.evaluate('appBridge.system.getPlatform()'); // The core answers in order.
  return page.evaluate<number>(
    `(async () => { const start = performance.now(); await ${script}; return performance.now() - start; })()`,
  );
}
