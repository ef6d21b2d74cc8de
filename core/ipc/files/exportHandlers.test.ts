import { mkdirSync, readdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { PNG } from 'pngjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { failure } from '../../../common/testAnswers';
import { readZip } from '../../services/exports/testZip';
import { useTestPages } from '../testPages';
import { registerExportHandlers } from './exportHandlers';

const pages = useTestPages(registerExportHandlers);

/** Where the user wants the file. Another one is there already. */
let target: string;
beforeEach(() => {
  mkdirSync(path.join(pages.folder, 'chosen'));
  target = path.join(pages.folder, 'chosen', 'target');
  writeFileSync(target, 'former');
});

const save = (document: object) => {
  pages.recording.dialogs.saveAnswers.push(target);
  return pages.ask('note:export-document', document);
};
const pictureOfHeight = (height: number) => PNG.sync.write(new PNG({ width: 1, height }));

function place(name: string, content = name): void {
  const file = path.join(pages.folder, name);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, content);
}

it.each([
  [{ format: 'md', markdown: '# 文' }, '# 文'],
  [{ format: 'md' }, ''],
  [{ format: 'html', html: '<p>文' }, '<p>文'],
  [{ format: 'pdf', html: '<p>文' }, 'pdf of <p>文'],
  [{ format: 'png', picture: new TextEncoder().encode('drawn') }, 'drawn'],
])('writes %j', async (document, content) => {
  expect(await save(document)).toEqual({ success: true, filePath: target });
  expect(readFileSync(target, 'utf8')).toBe(content);
});

it.each([
  [{ format: 'md', markdown: '![](images/a.png) [b](attachments/b.pdf) ![](images/a.png)' }, 2],
  [{ format: 'batch', documents: [{ title: 'a', content: '![](images/a.png)' }] }, 1],
])('tells of the files that %j leaves behind', async (document, count) => {
  const warning = expect.stringContaining(`${count} 个图片或附件`);
  expect(await save(document)).toEqual({ success: true, filePath: target, warning });
});

const CUT = '笔记过长，图片只包含前 20000 像素';

it.each([
  [19_999, 1, 0, undefined],
  [20_000, 1, 0, CUT],
  [39_998, 2, 2, '2 张图片无法载入，没有包含在内'],
  [22_000, 1.1, 1, `1 张图片无法载入，没有包含在内；${CUT}`],
])('writes a picture of %i lines, as sharp as the display (%d)', async (...row) => {
  const [height, scaleFactor, missingPictures, warning] = row;
  const picture = pictureOfHeight(height);
  const { screen, printer } = pages.recording.shell;
  vi.spyOn(screen, 'getDisplayMatching').mockReturnValue({ ...screen.getPrimaryDisplay(), scaleFactor });
  vi.spyOn(printer, 'toPng').mockImplementation(async (_html, scale) => {
    expect(scale).toBe(scaleFactor);
    return { file: picture, missingPictures };
  });
  expect(await save({ format: 'png', html: '' })).toEqual({
    success: true,
    filePath: target,
    ...(warning && { warning }),
  });
  expect(readFileSync(target).equals(picture)).toBe(true);
});

it.each([
  ['md', '周报: A/B', '周报 A B.md', 'Markdown'],
  ['html', '', 'note.html', 'HTML'],
  ['pdf', ' \n???\t', 'note.pdf', 'PDF'],
  ['png', '长'.repeat(100), `${'长'.repeat(80)}.png`, 'PNG 图片'],
  ['bundle', `${'a'.repeat(79)}😀`, `${'a'.repeat(79)}.zip`, 'Zezar 资料包'],
  ['batch', undefined, 'note.zip', '笔记 ZIP'],
])('asks where to save as %s: "%s"', async (format, title, defaultPath, name) => {
  const showSaveDialog = vi.spyOn(pages.recording.shell.dialogs, 'showSaveDialog');
  expect(await pages.ask('note:export-document', { format, title })).toEqual({
    success: false,
    canceled: true,
  });
  const filters = [{ name, extensions: [path.extname(defaultPath).slice(1)] }];
  expect(showSaveDialog).toHaveBeenCalledWith({ title: '导出笔记', defaultPath, filters }, pages.windows[0]);
});

it.each([
  [{ format: 'docx' }, '不支持的导出格式：docx'],
  [undefined, '不支持的导出格式：'],
])('does not ask for %j', async (document, error) => {
  expect(await pages.ask('note:export-document', document)).toEqual(failure(error));
  expect(pages.recording.dialogs.shown).toEqual([]);
});

describe('a failure', () => {
  it.each([
    ['pdf', { format: 'pdf' }, '没有浏览器'],
    ['bundle', { format: 'bundle' }, '没有浏览器'],
    ['batch', { format: 'batch', documents: [] }, '未选择笔记'],
    ['batch', { format: 'batch', documents: [{ title: 'a', content: 5 }] }, 'includes'],
  ])('of a %s leaves the former file whole, and nothing beside it', async (_format, document, error) => {
    vi.spyOn(pages.recording.shell.printer, 'toPdf').mockRejectedValue(new Error('没有浏览器'));
    expect(await save(document)).toEqual(failure(expect.stringContaining(error)));
    expect(readdirSync(path.dirname(target))).toEqual(['target']);
    expect(readFileSync(target, 'utf8')).toBe('former');
    expect(console.error).toHaveBeenCalledWith('[note:export-document] 导出失败:', expect.any(Error));
  });
});

it('packs several notes, each under a name of its own', async () => {
  const documents = [
    { title: 'A', content: '一', note_type: 'markdown' },
    { title: 'a', content: '二', note_type: 'markdown' },
    { title: 'A', note_type: 'markdown' },
    { title: 'A', content: '{}', note_type: 'whiteboard' },
  ];
  expect(await save({ format: 'batch', documents })).toEqual({ success: true, filePath: target });
  expect([...readZip(target)].map(([name, content]) => [name, String(content)])).toEqual([
    ['A.md', '一'],
    ['a (2).md', '二'],
    ['A (3).md', ''],
    ['A.excalidraw', '{}'],
  ]);
});

it('packs whiteboards with their pictures, and tells of those that are gone', async () => {
  place('images/whiteboard/a.png', 'picture');
  const fileMap = { x: { fileName: 'a.png' }, y: { fileName: 'gone.png' } };
  const content = JSON.stringify({ elements: [{ type: 'image', fileId: 'x' }], fileMap });
  const documents = [{ title: '草图', content, note_type: 'whiteboard' }];
  expect(await save({ format: 'batch', documents })).toMatchObject({ warning: '画布中有 1 张图片未找到' });
  const { files } = JSON.parse(String(readZip(target).get('草图.excalidraw')));
  expect(files.x.dataURL).toBe(`data:image/png;base64,${btoa('picture')}`);
});

describe('a bundle', () => {
  const card = (id: number) => `<a class="card" href="zezar-attachment://${id}">${id}</a>`;

  /** Its files as texts. */
  async function bundle(document: object, remarks: object): Promise<Record<string, string>> {
    expect(await save({ format: 'bundle', title: '笔记', ...document })).toEqual({
      success: true,
      filePath: target,
      attachmentCount: 0,
      warning: '',
      ...remarks,
    });
    return Object.fromEntries([...readZip(target)].map(([name, content]) => [name, String(content)]));
  }

  it('takes references that differ only in letter case for one file', async () => {
    place('attachments/a.pdf');
    const attachments = ['attachments/a.pdf', 'Attachments/A.PDF'].map((ref, id) => ({
      id,
      ref,
      name: '文.pdf',
    }));
    const markdown = '[1](attachments/a.pdf) [2](Attachments/A.PDF)';
    const files = await bundle({ markdown, attachments }, { attachmentCount: 1 });
    expect(files['笔记.md']).toBe('[1](attachments/%E6%96%87.pdf) [2](attachments/%E6%96%87.pdf)');
  });

  it('without files holds three documents and an explanation', async () => {
    const files = await bundle({ markdown: '文', html: '<p>文' }, {});
    expect(files).toEqual({
      '笔记.pdf': 'pdf of <p>文',
      '笔记.html': '<p>文',
      '笔记.md': '文',
      '导出说明.txt': expect.stringMatching(
        /^Zezar 导出资料包\n\n[\s\S]*\n\n所有检测到的本地附件均已打包。\n$/,
      ),
    });
    expect(Object.keys(files)).toEqual(['笔记.pdf', '笔记.html', '笔记.md', '导出说明.txt']);
  });

  it('links each of many cards to its own file, and to none on paper', async () => {
    const ids = Array.from({ length: 13 }, (_, id) => id);
    for (const id of ids) place(`attachments/${id}.txt`);
    const files = await bundle(
      {
        html: ids.map(card).join(''),
        attachments: ids.map((id) => ({ id, ref: `attachments/${id}.txt`, name: `附件 ${id}` })),
      },
      { attachmentCount: 13 },
    );
    for (const id of ids) {
      expect(files['笔记.html']).toContain(
        `href="./attachments/${encodeURIComponent(`附件 ${id}.txt`)}">${id}<`,
      );
      expect(files[`attachments/附件 ${id}.txt`]).toBe(`attachments/${id}.txt`);
    }
    expect(files['笔记.pdf']).toContain('<a class="card">12</a>');
    expect(files['笔记.pdf']).not.toContain('href');
  });

  it('keeps apart what has the same name, holds a file once, and tells what is missing', async () => {
    for (const name of ['attachments/1.pdf', 'attachments/2.pdf']) place(name);
    const refs = ['attachments/1.pdf', 'attachments/2.pdf', 'app://attachments/1.pdf', 'audio/gone.ogg'];
    const files = await bundle(
      {
        html: [0, 1, 2, 3, 4].map(card).join(''),
        markdown: refs.map((ref) => `![报告](${ref})`).join('\n'),
        attachments: [...refs, 'audio/gone.ogg'].map((ref, id) => ({ id, ref, name: '报告.pdf' })),
      },
      { attachmentCount: 2, warning: '2 个附件未找到，详情见资料包内导出说明' },
    );
    expect(files).toMatchObject({
      'attachments/报告.pdf': 'attachments/1.pdf',
      'attachments/报告 (2).pdf': 'attachments/2.pdf',
    });
    const [first, second] = ['报告.pdf', '报告 (2).pdf'].map(
      (name) => `attachments/${encodeURIComponent(name)}`,
    );
    expect([...(files['笔记.html'] ?? '').matchAll(/href="([^"]*)"/g)].map(([, link]) => link)).toEqual([
      `./${first}`,
      `./${second}`,
      `./${first}`,
      '#missing-attachment',
      '#missing-attachment',
    ]);
    expect(files['笔记.md']).toBe(
      [first, second, first, 'audio/gone.ogg'].map((link) => `![报告](${link})`).join('\n'),
    );
    expect(files['导出说明.txt']).toMatch(/\n未找到的附件（2）：\n- 报告\.pdf\n- 报告\.pdf\n$/);
  });

  it.each([
    ['attachments/1.pdf', undefined, '1.pdf'],
    ['attachments/1.pdf', '报告 v1.2', '报告 v1.2.pdf'],
    ['attachments/1.pdf', '1.合同', '1.合同.pdf'],
    ['attachments/1.pdf', `${'长'.repeat(78)}.pdf`, `${'长'.repeat(78)}.pdf`],
    ['attachments/1.pdf', `${'长'.repeat(200)}.pdf`, `${'长'.repeat(80)}.pdf`],
    ['attachments/1.pdf', '..a/b?.PDF ', 'a b .PDF'],
    ['attachments/1.pdf', '...', '附件.pdf'],
    ['attachments/1', '说明', '说明'],
    ['attachments/ls.1', 'ls.1', 'ls.1'],
    ['audio/%E5%BD%95%20%E9%9F%B3.ogg', '会议', '会议.ogg'],
  ])('calls %s with the card "%s": %s', async (ref, name, entryName) => {
    for (const file of ['attachments/1', 'attachments/1.pdf', 'attachments/ls.1', 'audio/录 音.ogg'])
      place(file);
    const files = await bundle({ attachments: [{ id: 0, ref, name }] }, { attachmentCount: 1 });
    expect(Object.keys(files)[0]).toBe(`attachments/${entryName}`);
  });

  it('tells of what is too much, too', async () => {
    const refs = Array.from({ length: 502 }, (_, id) => `attachments/${id}.txt`);
    for (const ref of refs) place(ref);
    const attachments = [...refs, 'attachments/0.txt'].map((ref, id) => ({ id, ref }));
    const warning = '2 个附件未找到，详情见资料包内导出说明';
    const files = await bundle({ html: card(502), attachments }, { attachmentCount: 500, warning });
    expect(files['导出说明.txt']).toMatch(/\n- 500\.txt\n- 501\.txt\n$/);
    expect(files['笔记.html']).toContain('./attachments/0.txt');
  });

  it('passes over what is no attachment', async () => {
    place('images/a.png');
    place('x');
    const refs = ['attachments/../x', 'attachments/%2e%2e%2Fx', 'images/a.png', 'attachments/', '/x'];
    const html = refs.map((_, id) => card(id)).join('');
    const attachments = [...refs.map((ref, id) => ({ id, ref })), { id: -1, ref: 'attachments/a' }];
    expect((await bundle({ html, attachments }, {}))['笔记.html']).toBe(html);
  });

  it.each([
    // A reference counts only as a whole.
    ['![a](attachments/1.pdf) ![a](attachments/1)', '![a](attachments/b.pdf) ![a](attachments/a)'],
    ['[a](<app://audio/录 音 (1).ogg>)', '[a](<attachments/%E5%BD%95%20%E9%9F%B3.ogg>)'],
    [
      String.raw`![a](./audio/%E5%BD%95%20音%20\(1\).ogg "x")`,
      '![a](attachments/%E5%BD%95%20%E9%9F%B3.ogg "x")',
    ],
    ['<audio src="audio/录 音 (1).ogg">', '<audio src="attachments/%E5%BD%95%20%E9%9F%B3.ogg">'],
    ['https://example.org/attachments/1.pdf', 'https://example.org/attachments/1.pdf'],
    ['![](images/p.png) ![](app://images/whiteboard/p.png)', '![](images/p.png) ![](images/p%20(2).png)'],
    ['![](images/gone.png) ![](images/../secret.png)', '![](images/gone.png) ![](images/../secret.png)'],
  ])('turns %s into %s', async (markdown, expected) => {
    const stored = ['attachments/1', 'attachments/1.pdf', 'audio/录 音 (1).ogg'];
    for (const name of [...stored, 'images/p.png', 'images/whiteboard/p.png', 'secret.png']) place(name);
    const attachments = stored.map((ref, id) => ({ id, ref, name: ['a', 'b', '录 音'][id] }));
    const files = await bundle({ markdown, attachments }, { attachmentCount: 3 });
    expect(files['笔记.md']).toBe(expected);
    expect(Object.values(files)).not.toContain('secret.png');
  });

  it.runIf(process.platform === 'linux')('fails when a file can not be read', async () => {
    place('attachments/0.pdf');
    symlinkSync('/proc/self/mem', path.join(pages.folder, 'attachments/1.pdf'));
    const attachments = [0, 1].map((id) => ({ id, ref: `attachments/${id}.pdf` }));
    expect(await save({ format: 'bundle', attachments })).toEqual(failure(expect.stringContaining('EIO')));
    expect(readdirSync(path.dirname(target))).toEqual(['target']);
    expect(readFileSync(target, 'utf8')).toBe('former');
  });
});
