/*
 * Checks the menus and bars that float around the rich text: the slash menu, the handles of
 * blocks, the context menu, the list of titles for a link, and the bars of tables and callouts.
 * Each test starts a program of its own, makes one note through the bridge, opens it from the list
 * and works on it with mouse and keys. The first test compares the stored Markdown as it goes
 * along, and the others look at what the page shows. Steps within a test build on each other, so
 * counts of undos and places of blocks hold just in this order.
 */
import { expect, it } from 'vitest';
import { startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

it('inserts by the slash menu, drags and deletes blocks with one undo, and cuts and pastes by the context menu', async () => {
  const { page } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const { keyboard, mouse } = page;
  const text = page.locator(RICH_TEXT);
  const bold = page.getByRole('button', { name: '粗体', exact: true });
  // Waits until the menu is gone, so the next click reaches the text and not the menu.
  const choose = async (name: RegExp) => {
    await page.getByRole('menuitem', { name }).click();
    await page.getByRole('menu').waitFor({ state: 'detached' });
  };
  await page.getByRole('listitem').first().waitFor();
  const id = await page.evaluate(
    `appBridge.notes.create({ title: '菜单篇', content: '__one__\\n\\ntwo' }).then(({ data }) => data.id)`,
  );
  // Trims the text, as blank lines at its ends do not matter here. The tests poll it because
  // nothing here forces a save.
  const stored = () =>
    page.evaluate(`appBridge.notes.getById(${id}).then(({ data }) => data.content.trim())`);
  await page.getByRole('listitem').filter({ hasText: '菜单篇' }).click();

  await text.getByText('two').click();
  await keyboard.press('End');
  // The name narrows the slash menu, the arrow moves one entry down, and the line break that
  // begins the next typing chooses it. The result is a heading of the second level, '## end'.
  await keyboard.type('\n/标题');
  await keyboard.press('ArrowDown');
  await keyboard.type('\nend');
  await expect.poll(stored).toBe('__one__\n\ntwo\n\n## end');

  await text.getByText('two').click({ button: 'right' });
  await choose(/进入块多选/);
  await page.locator('[data-block-id]').nth(0).click();
  await page.locator('[data-block-id]').nth(1).click();
  // The pointer is still on the handle of the second block, so this press takes hold of both
  // selected blocks, and they land together behind the heading.
  await mouse.down();
  await page.locator('.wysiwyg-editor-end').hover();
  await mouse.up();
  await expect.poll(stored).toBe('## end\n\n__one__\n\ntwo');
  await page.locator('[data-block-id]').nth(0).click();
  // The letter and its removal leave the text as it was, but they are a step of their own in the
  // undo history.
  await keyboard.type('x');
  await keyboard.press('Backspace');
  await expect.poll(stored).toBe('## end\n\n__one__\n\ntwo');
  await page.locator('[data-block-id]').nth(0).click();
  await page.locator('[data-block-id]').nth(0).click();
  // The tools would change the line with the caret.
  await expect.poll(() => bold.isDisabled()).toBe(true);
  // The first block is the heading by now, because the drag has moved the other two behind it.
  await keyboard.press('Delete');
  await expect.poll(stored).toBe('__one__\n\ntwo');
  await expect.poll(() => bold.isDisabled()).toBe(false);
  // One undo takes back each of the three: the deleted heading, the typed letter, and the drag of
  // two blocks at once. The heading then stands at the end again.
  for (const _ of ['deleted', 'typed', 'dragged']) await keyboard.press('Control+z');
  await expect.poll(stored).toBe('__one__\n\ntwo\n\n## end');

  await text.getByText('one').dblclick();
  // The right click must leave the word selected, or there would be nothing to cut.
  await text.getByText('one').click({ button: 'right' });
  await choose(/剪切/);
  await text.getByText('two').click({ button: 'right' });
  await choose(/无格式粘贴/);
  // Without its format the word loses its bold, 'twoone'. After the undo, the ordinary paste
  // brings the bold along, 'two**one**', now written with stars.
  await expect.poll(stored).toBe('twoone\n\n## end');
  await keyboard.press('Control+z');
  await text.getByText('two').click({ button: 'right' });
  // The start of the name is fixed, because 无格式粘贴 contains the same word.
  await choose(/^粘贴/);
  await expect.poll(stored).toBe('two**one**\n\n## end');
});

it('offers titles only for a link in which one types, beside the menu that a right click there opens', async () => {
  const { page } = await startProgram();
  await page.getByRole('listitem').first().waitFor();
  await page.evaluate(`appBridge.notes.create({ title: '链接篇', content: 'one [[nowhere]]' })`);
  await page.getByRole('listitem').filter({ hasText: '链接篇' }).click();
  const text = page.locator(RICH_TEXT);
  // The link stands in the same line, so the click goes to the left edge and not to the middle,
  // where it might hit the link.
  await text.getByText('one').click({ position: { x: 5, y: 5 } });
  // Walks back from the end of the line into the link. Moving the caret there must not open the
  // titles; the letter typed below does.
  for (const key of ['End', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft']) await page.keyboard.press(key);
  expect(await page.locator('[data-wiki-suggestion-popup]').count()).toBe(0);
  await page.keyboard.type('x');
  await text.locator('a').click({ button: 'right' });
  const placeOf = async (selector: string) => await page.locator(selector).boundingBox();
  await expect
    .poll(async () => {
      // A place is null until its popup is there, so the poll goes on until both are. The titles
      // must then lie wholly to the right or wholly to the left of the menu.
      const [menu, titles] = [
        await placeOf('[data-editor-context-menu]'),
        await placeOf('[data-wiki-suggestion-popup]'),
      ];
      return menu && titles && (titles.x >= menu.x + menu.width || titles.x + titles.width <= menu.x);
    })
    .toBe(true);
});

it('deletes a row at each press of the bar beside a table whose end moves up', async () => {
  const { page } = await startProgram();
  await page.getByRole('listitem').first().waitFor();
  const row = '| aaa | bbb |\n';
  // The head and the sixteen rows below it make seventeen cells with 'aaa'. The lines above and
  // below leave room to scroll.
  const content = `${'one\n\n'.repeat(6)}${row}| --- | --- |\n${row.repeat(16)}\n${'two\n\n'.repeat(40)}`;
  await page.evaluate(`appBridge.notes.create({ title: '删行篇', content: ${JSON.stringify(content)} })`);
  await page.getByRole('listitem').filter({ hasText: '删行篇' }).click();
  const cells = page.locator(RICH_TEXT).getByText('aaa');
  await cells.nth(14).evaluate('(cell) => cell.scrollIntoView()');
  await cells.nth(14).click();
  const button = page.getByRole('toolbar', { name: '表格' }).getByText('删行');
  await button.hover();
  // The place is measured once, and all three clicks go to it. The bar must stay under the pointer
  // while the table gets shorter, or a later click would miss the button.
  const { x = 0, y = 0 } = (await button.boundingBox()) ?? {};
  for (const left of [16, 15, 14]) {
    await page.mouse.click(x + 3, y + 3);
    await expect.poll(() => cells.count()).toBe(left);
    // Gives the bar time to move, if it is going to, before the next press.
    await page.waitForTimeout(100);
  }
});

it('covers no words with the bars of a table and of a callout, and leaves selected cells to the context menu', async () => {
  const { page } = await startProgram();
  await page.getByRole('listitem').first().waitFor();
  const row = '| aaa | bbb |\n';
  const content = `one\n\n${row}| --- | --- |\n${row.repeat(40)}\ntwo\n\n> [!tip] three\n> four`;
  await page.evaluate(`appBridge.notes.create({ title: '表格篇', content: ${JSON.stringify(content)} })`);
  await page.getByRole('listitem').filter({ hasText: '表格篇' }).click();
  const text = page.locator(RICH_TEXT);
  const bar = ':is([aria-label="表格"], [aria-label="Callout"])[role="toolbar"]';
  // Counts the paragraphs whose first words lie under a bar. It looks up the element one pixel in
  // from the left edge of the words, at half their height, and asks whether it belongs to a bar.
  // Lines outside the window give no element and do not count.
  const countCovered = `[...document.querySelectorAll('${RICH_TEXT} p')].filter((line) => {
    const words = document.createRange();
    words.selectNodeContents(line);
    const { left, top, height } = words.getBoundingClientRect();
    return document.elementFromPoint(left + 1, top + height / 2)?.closest('${bar}');
  }).length`;
  // Near the top of the table, far down in it, and inside the callout, so the bar has to find a
  // free place in each.
  for (const words of [text.getByText('aaa').nth(3), text.getByText('aaa').nth(30), text.getByText('four')]) {
    await words.click();
    await page.locator(bar).waitFor();
    expect(await page.evaluate(countCovered)).toBe(0);
  }

  await text.getByText('aaa').nth(0).hover();
  await page.mouse.down();
  await text.getByText('bbb').nth(2).hover();
  await page.mouse.up();
  // The drag ran from the first cell of the head to the second cell of the third row, which makes
  // three rows of two cells. A right click inside must keep all six selected.
  await text.getByText('aaa').nth(1).click({ button: 'right' });
  await page.getByRole('menuitem', { name: /加粗/ }).waitFor();
  expect(await text.locator('.selectedCell').count()).toBe(6);
});
