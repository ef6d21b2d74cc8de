/*
 * Takes store widgets through the screens in which they are used: the market with its preview, the
 * list of instances, a note and a view of their own. Each test starts its own program, so that
 * nothing installed or typed carries over. Fields are reached through the widget's frame, buttons
 * and menus through the page around it. What counts is that entries last: after a deletion, after
 * a change of focus and after the frame has been taken away.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

it('takes a widget from the market into a note, where a deleted instance comes back with its data', async () => {
  const { page, stop } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  onTestFinished(stop);
  // Takes the last of several buttons with the same name in document order, because a strict
  // locator would fail on more than one.
  const click = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const choose = (name: string) => page.getByRole('menuitem', { name }).click();
  const openView = (id: string) => page.locator(`[data-tour^="${id}"]`).click();
  const widget = page.frameLocator('iframe');
  const addHabit = async (name: string) => {
    await widget.getByLabel('新习惯').fill(name);
    // Not by a click: nothing inside the frame tells whether the drawer around it is still sliding.
    await widget.getByLabel('新习惯').press('Enter');
    await widget.getByText('今天已完成').waitFor();
  };
  await page.getByRole('listitem').first().waitFor();
  // Made before the widget, so that there is a note to insert it into; the id serves to read its
  // content at the end.
  const noteId = await page.evaluate<number>(
    `appBridge.notes.create({ title: '日记', content: '今天' }).then(({ data }) => data.id)`,
  );

  await openView('plugins');
  await page.getByLabel('插件类型').getByText('组件').click();
  await page.getByRole('button', { name: '习惯打卡' }).click();
  // Typed into the preview. It must not turn up in the instance that is added afterwards, which is
  // checked near the end.
  await addHabit('只是试试');
  const drawer = page.getByRole('dialog', { name: '习惯打卡' });
  await drawer.getByRole('button', { name: '添加到我的组件' }).click();
  await drawer.getByRole('button', { name: '打开' }).click();
  await page.getByRole('main').getByRole('button', { name: '习惯打卡', exact: true }).click();
  await addHabit('跑步');

  await click('全部实例');
  await click('「习惯打卡」的更多操作');
  await choose('插入到笔记…');
  await page.getByRole('dialog').getByText('日记').dblclick();
  // Waits until the insertion is counted, so that the deletion below can name the one note that
  // refers to the widget.
  await page.getByRole('button', { name: '习惯打卡 1 篇笔记' }).waitFor();
  await click('「习惯打卡」的更多操作');
  await choose('删除实例');
  await page.getByText('引用它的 1 篇笔记').waitFor();
  await click('删除');

  await openView('notes');
  await page.getByRole('listitem').filter({ hasText: '日记' }).first().click();
  // Deleting the instance leaves the link in the note, and the editor offers to restore it from
  // there.
  await page.locator(RICH_TEXT).getByRole('button', { name: '恢复' }).click();
  await widget.getByText('跑步').waitFor();
  // Counted once, which is enough because 跑步 has already appeared and the data is therefore
  // loaded.
  expect(await widget.getByText('只是试试').count()).toBe(0);
  // The content ends up as the old text, a blank line and a link with the instance's id, and
  // deletion and recovery leave it in that form.
  expect(await page.evaluate(`appBridge.notes.getById(${noteId}).then(({ data }) => data.content)`)).toMatch(
    /^今天\n\n\[习惯打卡\]\(app:\/\/widget\/[\w-]+\)\n$/,
  );
});

it("gives the keyboard back to a widget's field once something beside the widget was pressed", async () => {
  const { page, stop, xdotool } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  onTestFinished(stop);
  await page.getByRole('listitem').first().waitFor();
  // Both steps share one call, because the link needs the id that the installation returns.
  await page.evaluate(`appBridge.widgets.storeInstall('habits').then(({ data }) =>
    appBridge.notes.create({ title: '日记', content: '[习惯打卡](app://widget/' + data.instance.id + ')' }))`);
  await page.getByRole('listitem').filter({ hasText: '日记' }).click();
  const field = page.frameLocator('iframe').getByLabel('新习惯');
  await field.click();
  // These keys come from the display and go wherever the focus is, unlike `fill`, which would put
  // the text into the field directly.
  await xdotool('type', 'run');
  await page.getByRole('button', { name: '窗口置顶' }).click();
  // Typing on before the frame has the focus again would lose letters.
  await expect.poll(() => page.evaluate('document.activeElement.tagName')).toBe('IFRAME');
  await xdotool('type', 'ning');
  // `run` and `ning` join up, so the focus came back to the same field with the caret still at the
  // end.
  await expect.poll(() => field.inputValue()).toBe('running');
});

it('keeps half an entry in the widgets of the store while something else is looked at', async () => {
  const { page, stop } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  onTestFinished(stop);
  await page.getByRole('listitem').first().waitFor();
  const openView = (id: string) => page.locator(`[data-tour="${id}"]`).click();
  const widget = page.frameLocator('iframe');
  const field = (label: string) => widget.getByLabel(label, { exact: true });
  // Store ids with the labels of the fields to fill; `12` suits text and amounts alike.
  const fields = { habits: ['新习惯'], flashcards: ['问题', '答案'], ledger: ['金额', '备注'] };
  for (const [storeId, labels] of Object.entries(fields)) {
    const { id, name } = await page.evaluate<{ id: string; name: string }>(
      `appBridge.widgets.storeInstall('${storeId}').then(({ data }) => data.widget)`,
    );
    await openView(`widget:${id}`);
    await page.getByRole('main').getByRole('button', { name, exact: true }).click();
    for (const label of labels) await field(label).pressSequentially('12');
    // The flashcards also switch views inside the widget, and the half entry has to survive that
    // too.
    if (storeId === 'flashcards') {
      await widget.getByRole('button', { name: '复习' }).click();
      await widget.getByRole('button', { name: '卡片' }).first().click();
      expect(await field('问题').inputValue()).toBe('12');
    }
    await openView('notes');
    // With the frame gone, the values seen later can't come from the old document: they have to be
    // kept outside it.
    await page.locator('iframe').waitFor({ state: 'detached' });
    await openView(`widget:${id}`);
    // Polled, because the widget loads anew and fills its fields some time after they appear.
    for (const label of labels) await expect.poll(() => field(label).inputValue()).toBe('12');
  }
});

it('takes a date in the ledger once it is whole', async () => {
  const { page, stop } = await startProgram({ env: { LC_ALL: 'en_US.UTF-8' } }); // where the month comes first
  onTestFinished(stop);
  await page.getByRole('listitem').first().waitFor();
  const { id, name } = await page.evaluate<{ id: string; name: string }>(
    `appBridge.widgets.storeInstall('ledger').then(({ data }) => data.widget)`,
  );
  await page.locator(`[data-tour="widget:${id}"]`).click();
  await page.getByRole('main').getByRole('button', { name, exact: true }).click();
  const field = (label: string) => page.frameLocator('iframe').getByLabel(label, { exact: true });
  await field('金额').fill('12');
  // Tab leads on to the date field, so the digits below are typed there from its first part on.
  await field('备注').press('Tab');
  // The first round gives month 01, day 08 and a year of three digits, 203; Enter must not record
  // that. The second types the whole year 2031, and Enter records it.
  for (const digits of ['0108203', '2031']) {
    await page.keyboard.type(digits, { delay: 50 });
    await page.keyboard.press('Enter');
  }
  await page.getByText('已记在').waitFor();
  // The locator is strict, so a second record, made from the half-typed year, would fail here as
  // well.
  expect(await page.getByText('已记在').innerText()).toBe('已记在 2031 年 1 月 8 日');
});
