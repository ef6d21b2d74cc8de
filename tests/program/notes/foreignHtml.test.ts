/*
 * Feeds the editor foreign HTML, by paste and as source text, and checks what is left of it. A
 * paste must keep the words and their formatting, while the preview must hold no form, frame, meta
 * tag or error handler. At last a script is stored as an attachment, and loading it from the page
 * has to be refused.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { startWithSourceEditor } from '../../support/screens/editors';

// Only a real browser lets the fields of a form hide its properties.

const formHiding = (name: string, content: string) =>
  `<form><input name=${name}><input name=${name}>${content}</form>`;
/**
 * Each of these would act without a click: a handler that runs when the picture fails, a document
 * in a frame and a redirect.
 */
const HOSTILE = [
  '<img src="data:image/png,x" onerror="alert(1)">',
  '<iframe srcdoc="x"></iframe>',
  '<meta http-equiv="refresh" content="0;url=https://example.org">',
].join('');

it('lets nothing from outside run', async () => {
  const { page, stop } = await startWithSourceEditor({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  await page.getByRole('button', { name: '新建', exact: true }).click();
  const source = page.getByPlaceholder('开始写笔记');

  await source.click();
  // Fields of a form can be reached as properties of it. With two inputs named `childNodes`,
  // `form.childNodes` gives those inputs and no longer its children, so code that walks the tree
  // by such names would lose its way.
  const names = ['childNodes', 'children', 'localName', 'getAttribute', 'firstChild', 'remove', 'attributes'];
  await paste(page, `<h1>表单</h1>${names.map((name) => formHiding(name, `<b>${name}</b>`)).join('')}`);
  await expect.poll(() => source.inputValue()).toContain(names.map((name) => `**${name}**`).join('\n\n'));

  // The closing words stand behind all the forms. Once the preview shows them, counting zero
  // elements means something, as an empty preview would count zero too.
  await source.fill(`${names.map((name) => formHiding(name, HOSTILE)).join('\n\n')}\n\n正文结束`);
  await page.getByRole('button', { name: '预览模式' }).click();
  const preview = page.locator('.markdown-preview');
  await preview.getByText('正文结束').waitFor();
  expect(await preview.locator('form, iframe, meta, [onerror]').count()).toBe(0);

  expect(await loadAttachedScript(page)).toBe('refused');
  await stop();
});

/**
 * Sends the event to the element with the focus, so the caller has to click into the text first.
 * It carries HTML and no plain text.
 */
function paste(page: Page, html: string): Promise<unknown> {
  return page.evaluate(`{
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', ${JSON.stringify(html)});
    document.activeElement.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  }`);
}

/**
 * Fetches the file before using it as a script, so that an error on loading means a refusal and
 * not a file that is `missing`.
 */
function loadAttachedScript(page: Page): Promise<unknown> {
  return page.evaluate(`(async () => {
    const { data } = await appBridge.attachments.saveFromBuffer(new TextEncoder().encode('1'), 'a.js');
    const src = '/app/' + data.relativePath;
    if (!(await fetch(src)).ok) return 'missing';
    return new Promise((resolve) => document.head.append(Object.assign(document.createElement('script'), {
      src, onload: () => resolve('ran'), onerror: () => resolve('refused'),
    })));
  })()`);
}
