/*
 * Checks that a note stays open under the user's hands while an imported PDF and a clipped web
 * page become notes of their own. Typing goes on before and after each notice, and the text at the
 * end shows whether all of it went into the same note. A local server delivers the page to clip
 * and holds it back until `isTyping` is set.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';
import { inProject } from '../../../scripts/paths.mjs';
import { startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

it('leaves who types on in their note when an import and a clip come late', async () => {
  let isTyping = false;
  const server = createServer(async (_request, response) => {
    // Without this wait the clip could be done before the user is back in the note, and nothing
    // would come late.
    while (!isTyping) await new Promise((resolve) => setTimeout(resolve, 20));
    const text = '这一页讲的是一件要花些时间才能读完的事。'.repeat(20);
    response.setHeader('Content-Type', 'text/html; charset=utf-8');
    response.end(`<title>网页</title><article><h1>网页</h1><p>${text}</p><p>${text}</p></article>`);
  }).listen(0, '127.0.0.1');
  // `close()` alone waits for open connections, and a request may still be held back if the test
  // fails early.
  onTestFinished(() => void server.close().closeAllConnections());
  // Port 0 lets the system choose, so the number is known once the server listens.
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;

  const { page, stop } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  onTestFinished(stop);
  const text = page.locator(RICH_TEXT);
  await page.getByRole('button', { name: '新建', exact: true }).click();
  await text.click();

  await page
    .locator('input[type="file"]')
    .first()
    .setInputFiles(inProject('tests/fixtures/documents/report.pdf'));
  await page.keyboard.type('before ');
  await page.getByText('已打开 1 个文件并保存为笔记').waitFor();
  await page.keyboard.type('after');

  await page.keyboard.press('Control+Shift+P');
  await page.locator('[aria-label="搜索命令"]:focus').waitFor();
  await page.keyboard.type('剪藏网页链接');
  await page.keyboard.press('Enter');
  await page.getByPlaceholder('https://').fill(`http://127.0.0.1:${port}/`);
  await page.keyboard.press('Enter');
  await page.getByPlaceholder('https://').waitFor({ state: 'detached' });
  // Back into the note while the clip is still under way. The word is begun here and ended after
  // the notice.
  await text.click();
  await page.keyboard.type(' clip');
  isTyping = true;
  await page.getByText('已剪藏：网页').waitFor();
  await page.keyboard.type('ped');
  // `before ` and `after` surround the import, ` clip` and `ped` the clip. A change of note in
  // between would have split the line.
  await expect.poll(() => text.innerText()).toMatch(/^before after clipped\s*$/);
});
