/*
 * Drops Markdown and HTML files whose pictures lie in folders beside them, and checks that the
 * notes point to stored copies of the pictures. Two drops follow each other without a wait, so the
 * files of both have to be worked off in turn. One of the files is then opened in its own window
 * and imported from there, which must give the same result.
 */
import { cpSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { startProgram } from '../../support/program';
import { dropFiles, openOutsideFile } from '../../support/screens/outsideFiles';

/**
 * Resolved against the working directory, so the tests have to run from the folder that holds the
 * logo.
 */
const LOGO = path.resolve('logo.png');
const STORED = String.raw`images/[\w-]+\.png`;
/**
 * Covers a name with brackets, an HTML image whose name has a space, a picture that does not
 * exist, and an image tag inside a code block.
 */
const MARKDOWN = `---
title: 周会纪要
tags: [会议, 纪要]
---
开头 ![图](周会.assets/截图(1).png)

<img src="./周会.assets/a b.png" alt="架构" style="zoom:50%;" />

<font style="color:rgb(38, 38, 38);">正文</font> ![](周会.assets/没有.png)

\`\`\`html
<img src="a.png">
\`\`\`
`;
/**
 * Found pictures get a stored name, the missing one keeps its path, the font tag goes and the code
 * block stays as written. With no `$` at the end, trailing text is allowed.
 */
const NOTE = new RegExp(
  String.raw`^开头 !\[图]\(${STORED}\)\n\n!\[架构]\(${STORED}\)\n\n正文 !\[]\(周会\.assets/没有\.png\)\n\n` +
    '```html\n<img src="a.png">\n```',
);

it('brings along the pictures beside dropped files, in the line of all that are dropped', async () => {
  const program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const { page, userDataFolder } = program;
  const at = (name: string) => path.join(userDataFolder, 'outside', name);
  for (const name of ['周会.assets', '网页_files']) mkdirSync(at(name), { recursive: true });
  for (const name of ['周会.assets/截图(1).png', '周会.assets/a b.png', '网页_files/c.png'])
    cpSync(LOGO, at(name));
  writeFileSync(at('周会.md'), MARKDOWN);
  writeFileSync(at('网页.html'), '<title>网页</title><p>保存的网页<img src="./网页_files/c.png">');
  writeFileSync(at('后来.md'), '后来的');

  const list = page.locator('[data-note-file-drop]');
  await list.waitFor();
  await dropFiles(list, [at('周会.md'), at('网页.html')]);
  await dropFiles(list, [at('后来.md')]);
  // The last file dropped is awaited, and the notes of the first drop are then expected to be
  // there already.
  await expect.poll(async () => (await readNotes(page)).some(({ title }) => title === '后来')).toBe(true);
  const notes = await readNotes(page);
  const find = (title: string) => notes.find((note) => note.title === title);
  expect(find('周会纪要')).toMatchObject({ tags: '会议,纪要', content: expect.stringMatching(NOTE) });
  expect(find('网页')?.content).toMatch(new RegExp(String.raw`^保存的网页!\[]\(${STORED}\)$`));
  await page.getByText('已打开 3 个文件并保存为笔记；周会.md：1 张图片未找到（没有.png）').waitFor();

  const window = await openOutsideFile(program, at('周会.md'));
  await window.getByRole('button', { name: '更多' }).click();
  await window.getByRole('menuitem', { name: '导入为笔记' }).click();
  await expect
    .poll(async () => (await readNotes(page)).filter(({ content }) => NOTE.test(content)).length)
    .toBe(2);
});

/**
 * Lists at most 50 notes and then fetches each by its id, so the checks see the single records and
 * not the list entries.
 */
async function readNotes(page: Page): Promise<readonly NoteRecord[]> {
  return page.evaluate(`appBridge.notes.getAll({ limit: 50 }).then(({ data }) =>
    Promise.all(data.notes.map(({ id }) => appBridge.notes.getById(id).then(({ data }) => data))))`);
}
