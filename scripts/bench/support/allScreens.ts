import type { Page } from 'playwright-core';
import { RICH_TEXT } from '../../../tests/support/screens/editors';
import { RICH_NOTE, WHITEBOARD } from './fullFolder';

/** What shows that a view has its data, by the view's button in the rail. */
const SIGNS = {
  profile: '[data-home-card]',
  todo: '[data-todo-quadrant] :text("整理会议记录")',
  calendar: '.todo-chip',
  timeline: '[data-timeline-bubble]',
  plugins: '[aria-label="插件类型"]',
  ai: 'main textarea',
} as const;
const WIDGET_INSTANCE = 'main :text-is("习惯打卡")';

/** Goes once through all screens of the main window with the full folder, and ends where it began. */
export async function visitAllScreens(page: Page): Promise<void> {
  const click = (selector: string) => page.locator(selector).first().dispatchEvent('click');
  const see = (selector: string) => page.locator(selector).filter({ visible: true }).first().waitFor();

  for (const [view, sign] of Object.entries(SIGNS)) {
    await click(`[data-tour="${view}"]`);
    await see(sign);
  }

  // A widget's page shows its instances at first, and later the one that was opened.
  await click('[data-tour^="widget:"]');
  await see(`main iframe, ${WIDGET_INSTANCE}`);
  if (await page.locator(WIDGET_INSTANCE).count()) await click(WIDGET_INSTANCE);
  await page.frameLocator('main iframe').getByLabel('新习惯').waitFor();

  await click('[data-tour="settings"]');
  await see('[aria-label="设置分类"]');
  for (const tab of await page.locator('[aria-label="设置分类"] [role="tab"]').all()) {
    await tab.dispatchEvent('click');
    await see('[role="tabpanel"] > * > *');
  }

  await click('[data-tour="notes"]');
  await click(`[role="listitem"] :text-is("${WHITEBOARD}")`);
  await see('[data-whiteboard-editor] canvas.interactive');
  await click(`[role="listitem"] :text-is("${RICH_NOTE}")`);
  await see(`${RICH_TEXT} table`);
}
