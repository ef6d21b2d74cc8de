/*
 * Drives the running program with a real pointer and checks that a note pinned from the home page
 * becomes a card in a window of its own. The test works on two pages of one browser context, the
 * main window and the card. Locators address either page, while xdotool moves the pointer of the
 * display, so the click goes to whatever takes it at that spot. The card is put on top, made
 * click-through and moved before its rows are tried.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { middleOf } from '../../support/pointer';
import { startProgram } from '../../support/program';
import { waitFor } from '../../support/waitFor';

it('takes a card from the home page to the desktop, where it leads back and lets clicks through', async () => {
  const { page, xdotool, stop } = await startProgram();
  // Moves twice, first to one pixel left of the middle, so that there is a movement even if the
  // pointer already rests there from an earlier poll.
  const pointAt = async (element: Locator) => {
    const { x, y } = await middleOf(element);
    await xdotool('mousemove', x - 1, y, 'mousemove', x, y);
  };
  const press = (window: Page, name: string) =>
    window.getByLabel(name, { exact: true }).dispatchEvent('click');

  await page.getByRole('button', { name: /^(首页|Home)$/ }).click();
  await page.getByRole('textbox', { name: '快速记录' }).fill('从首页记下');
  await page.keyboard.press('Control+Enter');
  const recent = page.getByRole('region', { name: '最近笔记' });
  await recent.getByText('从首页记下').hover();
  await recent.getByLabel('更多').click();
  await page.getByRole('menuitem', { name: '固定到桌面' }).click();

  const pages = () => page.context().pages();
  const card = await waitFor('the card', () => pages().find((other) => other.url().includes('home-card')));
  await press(card, '置顶');
  await card.getByLabel('取消置顶（贴在桌面）').waitFor();
  await page.evaluate('appBridge.widgets.setDesktopAppearance({ clickThrough: true })');
  await card.evaluate('appBridge.window.setPosition(600, 400)');

  // Beside its rows the card isn't there for the mouse; on one of them it is.
  await page.evaluate('addEventListener("pointerdown", () => (window.wasPressed = true), true)');
  // Aims again on each poll, waits until the card marks the pointer as inside, clicks, and asks
  // for the result. A click without effect is thus repeated after 500 ms.
  const clickUntil = (element: Locator, isDone: () => Promise<unknown>) =>
    expect
      .poll(
        async () => {
          await pointAt(element);
          await card.locator('[data-pointer-inside="true"]').waitFor();
          await xdotool('click', 1);
          return isDone();
        },
        { interval: 500 },
      )
      .toBeTruthy();
  await page.getByRole('button', { name: '编辑首页' }).click();
  // The heading is no row, so the press has to arrive in the main window, whose capturing listener
  // sets the flag.
  await clickUntil(card.getByRole('heading'), () => page.evaluate('window.wasPressed'));
  await clickUntil(card.getByText('从首页记下'), () =>
    page.locator('main [contenteditable]').getByText('从首页记下').count(),
  );

  await card.evaluate('document.querySelector("[aria-label=从桌面移除]").click()');
  await expect.poll(() => page.evaluate('appBridge.widgets.listDesktop()')).toMatchObject({ data: [] });
  await stop();
});
