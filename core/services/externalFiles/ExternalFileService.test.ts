/*
 * Tests the service for files from outside on real files in a test folder: which types are on, how
 * a file is handed over, and what reading it gives or refuses. A file has to be handed over before
 * a page can reach it, so most tests get theirs from `files.open`, while `files.place` only puts
 * one on the disk. Text and whiteboards are read at once, and documents through a promise, with a
 * converter that is replaced here.
 */
import { mkdirSync, readFileSync, truncateSync, utimesSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { describe, expect, it, vi } from 'vitest';
import { MB } from '../../../common/byteSizes';
import type { ExternalDraft } from '../../../common/types/files/externalFile';
import {
  ExternalFileService,
  extractFilesFromArgv,
  getEnabledExtensions,
  LEGACY_KNOWN_TYPES,
  setEnabledFileTypes,
} from './ExternalFileService';
import { useTestFiles } from './testFiles';

const files = useTestFiles();

describe('the types of files', () => {
  it('keep the choice of the user, and a type that is new since then is on', () => {
    // Blanks, repetitions and unknown names are dropped, and the given order stays.
    expect(setEnabledFileTypes(' text,markdown,text,unknown')).toEqual(['text', 'markdown']);
    expect(getEnabledExtensions()).toEqual(['md', 'markdown', 'mdown', 'mkd', 'txt', 'text', 'log']);
    const others = ['word', 'spreadsheet', 'presentation', 'pdf', 'ebook'];
    // The second argument lists the types that were known when the choice was made. Text is among
    // them and not chosen, so it stays off; the others are not, so they come on.
    expect(setEnabledFileTypes('markdown', LEGACY_KNOWN_TYPES)).toEqual(['markdown', ...others]);
  });

  it('decide which arguments of a start are files to open, seen from the folder of that start', () => {
    mkdirSync(path.join(files.folder, 'folder.md'));
    const note = files.place('笔记.MD');
    const page = files.place('page.html');
    const program = files.place('program.md');
    // The first argument is the program itself and is skipped, even with a fitting extension. A
    // flag, a folder, a file that has gone, an empty argument and an unknown type drop out too.
    // The relative name is looked up in the given folder, and the case of its extension doesn't
    // matter.
    const argv = [program, '--flag.md', '笔记.MD', 'folder.md', 'gone.md', '', files.place('tool.exe'), page];
    expect(extractFilesFromArgv(argv, files.folder)).toEqual([note, page]);
    setEnabledFileTypes(['markdown']);
    expect(extractFilesFromArgv(argv, files.folder)).toEqual([note]);
  });
});

describe('handing a file over', () => {
  it('opens what came too early once there can be windows, each once and in order', () => {
    const { service } = files;
    const delivered: string[] = [];
    const first = files.place('1.md');
    const second = files.place('2.txt');
    const third = files.place('3.md');
    // push answers the new length, so each delivery counts as a success.
    service.attach((file) => delivered.push(file) > 0);
    // The repeated file is accepted as well, though it is delivered only once.
    expect([first, second, first].map((file) => service.open(file))).toEqual([true, true, true]);
    expect(service.open(files.place('4.exe'))).toBe(false);
    expect(delivered).toEqual([]);
    service.setReady();
    service.open(third);
    expect(delivered).toEqual([first, second, third]);
  });

  it('is the only way to its content', () => {
    const { service } = files;
    const file = files.place('a.md', 'text');
    const draft: ExternalDraft = { token: 't', baseRevision: '', format: 'markdown', text: 'x' };
    const attempts = [
      () => service.read(file),
      () => service.render(file, ''),
      () => service.write(file, ''),
      () => service.writeWhiteboard(file, { elements: [], files: {} }),
      () => service.stageDraft(file, draft),
      () => service.clearDraft(file, 't'),
    ];
    // The file exists but was not handed over, so each way in has to throw at once, before
    // anything is read or written.
    for (const attempt of attempts) expect(attempt).toThrow('无权访问该文件');
    expect(readFileSync(file, 'utf8')).toBe('text');

    // Paths are resolved before they are compared, so a relative one opens the same file as its
    // absolute form.
    const relative = path.relative(process.cwd(), file);
    expect(service.allow(relative)).toBe(file);
    expect(service.isAllowed(relative)).toBe(true);
    expect(service.read(relative)).toMatchObject({ path: file, raw: 'text' });
  });
});

describe('reading', () => {
  it('tells everything about a Markdown file', () => {
    // Only a.png is there, so b.png stays a plain link below and counts as the one missing image.
    files.place('a.png', 'PNG');
    const text = '---\ntitle: 计划\ntags: [a, b]\ndate: 2024-03-05\n---\n![](a.png)![](b.png)\n';
    const file = files.open('笔 记.MD', text);
    // utimes takes seconds, while the answer is in milliseconds: 2000.5 becomes 2,000,500.
    utimesSync(file, 1000, 2000.5);
    expect(files.service.read(file)).toEqual({
      path: file,
      name: '笔 记.MD',
      title: '计划',
      ext: '.md',
      format: 'markdown',
      size: Buffer.byteLength(text),
      modifiedAt: 2_000_500,
      createdAt: 2_000_500,
      revision: expect.stringMatching(/^[0-9a-f]{64}$/),
      fileUrl: pathToFileURL(file).href,
      encoding: 'UTF-8',
      eol: '\n',
      writable: true,
      raw: text,
      content: '![](data:image/png;base64,UE5H)![](b.png)\n',
      missingImages: 1,
      tags: ['a', 'b'],
      frontMatterCreated: '2024-03-05T00:00',
      draft: null,
    });
    // The text comes from the editor, not from the disk. Its line breaks are made uniform first,
    // so front matter with \r\n is recognised and cut off too.
    expect(files.service.render(file, '---\r\na: b\r\n---\r\n![](a.png)')).toEqual({
      content: '![](data:image/png;base64,UE5H)',
      missingImages: 0,
    });
  });

  it('shows of a whiteboard what is not deleted', () => {
    const shape = { id: 'a', type: 'ellipse' };
    const elements = [shape, { id: 'b', type: 'line', isDeleted: true }];
    const file = files.open('a.excalidraw', JSON.stringify({ elements, appState: { zoom: 1 } }));
    // The zoom is dropped, and the background and the empty files are filled in, as the file has
    // neither.
    const whiteboard = { elements: [shape], appState: { viewBackgroundColor: '#ffffff' }, files: {} };
    expect(files.service.read(file)).toMatchObject({ format: 'whiteboard', title: 'a', whiteboard });
  });

  it('leaves documents to the converter', async () => {
    // Answers a title for a.html only, so that b.docx shows the fallback to the file name.
    const convertDocument = vi.fn(async ({ name }: { name: string }) => ({
      title: name === 'a.html' ? 'Page' : '',
      markdown: '# Text',
      sourceType: 'any',
      sourceLabel: '文档',
      skippedImages: 2,
    }));
    files.service = new ExternalFileService(files.drafts, convertDocument);
    const file = files.open('a.html', 'bytes');
    const page = {
      title: 'Page',
      raw: '# Text',
      content: '# Text',
      writable: false,
      draft: null,
      skippedImages: 2,
    };
    expect(await files.service.read(file)).toMatchObject(page);
    expect(convertDocument).toHaveBeenCalledWith({
      buffer: Buffer.from('bytes'),
      name: 'a.html',
      baseDir: files.folder,
    });
    expect(await files.service.read(files.open('b.docx'))).toMatchObject({ title: 'b' });

    // What the converter throws reaches the caller with its message unchanged.
    convertDocument.mockRejectedValue(new Error('文件里没有可显示的内容'));
    await expect(files.service.read(file)).rejects.toThrow('文件里没有可显示的内容');
  });

  // Sizes are shown with one decimal: 61.25 MB reads as 61.3, and a single byte over 20 MB still
  // as 20.0.
  it.each([
    ['a.txt', 20 * MB, 20 * MB + 1, '文件过大（20.0 MB），最多支持 20 MB'],
    ['a.excalidraw', 60 * MB, 61.25 * MB, '文件过大（61.3 MB），最多支持 60 MB'],
  ])('refuses %s beyond its size', (name, fitting, tooLarge, message) => {
    const file = files.open(name);
    truncateSync(file, fitting);
    // The file is filled up with zeros, which may be refused for other reasons, so only the
    // message about the size is ruled out.
    expect(() => files.service.read(file)).not.toThrow('文件过大');
    truncateSync(file, tooLarge);
    expect(() => files.service.read(file)).toThrow(message);
  });

  it('refuses what is no text, unless there are unsaved words for it', () => {
    const file = files.open('a.txt', 'PK\x03\x04\0');
    expect(() => files.service.read(file)).toThrow('这不是文本文件');
    // Staging looks at the extension, not at the content, so it works for this file. With a draft
    // found, read skips the check for text.
    files.service.stageDraft(file, { token: 't', baseRevision: '', format: 'text', text: 'words' });
    expect(files.service.read(file)).toMatchObject({ draft: { text: 'words' } });
  });

  it.each([
    ['{', '不是有效的 Excalidraw 文件（JSON 解析失败）'],
    ['null', '不是有效的 Excalidraw 文件（缺少 elements）'],
    ['{"elements":{}}', '不是有效的 Excalidraw 文件（缺少 elements）'],
  ])('refuses %s as a whiteboard', (text, message) => {
    const file = files.open('a.excalidraw', text);
    expect(() => files.service.read(file)).toThrow(message);
    // Even force doesn't overwrite a file that can't be read as a whiteboard.
    expect(() => files.service.writeWhiteboard(file, { elements: [], files: {} }, { force: true })).toThrow(
      message,
    );
    expect(readFileSync(file, 'utf8')).toBe(text);
  });
});
