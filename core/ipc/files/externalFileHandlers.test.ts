/*
 * Drives the channels for outside files through a test page and checks the answers along with what
 * is left on disk, in the settings and in the windows. The callback given to `useTestPages` builds
 * the service and registers the handlers, and the tests then reach them through `ask`. Placing a
 * file on disk grants nothing: the editing channels accept a path once the open dialog has
 * returned it, so the first test opens its file before reading it. The settings, the converter
 * mock and the enabled file types outlive that callback, which is why the types are put back after
 * each test.
 */
import { mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure, success } from '../../../common/testAnswers';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { type ConvertDocument, convertDocumentIsolated } from '../../services/documents';
import {
  ExternalFileService,
  FILE_TYPES,
  setEnabledFileTypes,
} from '../../services/externalFiles/ExternalFileService';
import { ImageService } from '../../services/images/ImageService';
import type { DesktopWindow } from '../../shell';
import { useTestPages } from '../testPages';
import { registerExternalFileHandlers } from './externalFileHandlers';

const ALL_IDS = FILE_TYPES.map(({ id }) => id);

const settings = new SettingDAO(useTestDatabase());
/**
 * Echoes the name as the title, so that an answer shows which name reached the converter. An empty
 * name is refused, which makes a call without a name visible as a failure.
 */
const convertDocument = vi.fn<ConvertDocument>(async ({ name }) => {
  if (name === '') throw new Error('无法识别文件格式');
  return { title: name, markdown: '', sourceType: 'docx', sourceLabel: 'Word', skippedImages: 0 };
});
let files: ExternalFileService;
let mainWindow: DesktopWindow | undefined;
const pages = useTestPages(() => {
  files = new ExternalFileService(path.join(pages.folder, 'drafts'));
  mainWindow = undefined;
  registerExternalFileHandlers({
    externalFileService: files,
    // Read at each call, so a test can assign a window after the handlers are registered.
    getMainWindow: () => mainWindow,
    getImages: () => new ImageService(path.join(pages.folder, 'images')),
    convertDocument,
    // The same DAO object that the tests query, so rows written by a handler can be read back from
    // the test database.
    getSettings: () => settings,
  });
});
const { ask } = pages;
// The enabled types belong to the service module and not to one service instance. Without this
// reset, a choice such as markdown and pdf would carry over into the next test.
afterEach(() => setEnabledFileTypes(ALL_IDS));

/**
 * Writes the file and returns its full path, but does not open it for the service. Tests rely on
 * that to tell a file that exists from one that may be used.
 */
function place(name: string, content = ''): string {
  const file = path.join(pages.folder, name);
  writeFileSync(file, content);
  return file;
}

describe('a file', () => {
  it('is opened by the user, edited, and saved over the changes of others only when that is wanted', async () => {
    const file = place('a.md', '# 旧');
    // The user picks two files, and the one ending in .exe is turned down when it is opened, so
    // the answer lists a.md alone.
    pages.recording.dialogs.openAnswers.push([file, place('tool.exe')]);
    expect(await ask('external-file:show-open-dialog')).toEqual(success([file]));
    expect(await ask('external-file:read', file)).toMatchObject(success({ raw: '# 旧', draft: null }));
    expect(await ask('external-file:render', file, '新')).toEqual(
      success({ content: '新', missingImages: 0 }),
    );

    // The token identifies the staged draft: staging answers with it, and clearing below passes
    // the same one, after which a read finds no draft.
    const draft = { token: 't', baseRevision: '', format: 'markdown', text: '新' };
    expect(await ask('external-file:stage-draft', file, draft)).toEqual(success({ token: 't' }));
    expect(await ask('external-file:read', file)).toMatchObject(success({ draft: { text: '新' } }));
    expect(await ask('external-file:clear-draft', file, 't')).toEqual(success());
    expect(await ask('external-file:read', file)).toMatchObject(success({ draft: null }));

    // No revision of the file equals this one, so the write counts as based on old content. A
    // conflict is answered as a success carrying `conflict: true`, and the file keeps its text
    // until `force` is set.
    const stale = { expectedRevision: 'another' };
    const conflict = success({ conflict: true, modifiedAt: expect.any(Number) });
    expect(await ask('external-file:write', file, '新', stale)).toEqual(conflict);
    expect(readFileSync(file, 'utf8')).toBe('# 旧');
    // The size counts bytes and not characters: the single character written takes three bytes in
    // UTF-8.
    expect(await ask('external-file:write', file, '新', { ...stale, force: true })).toMatchObject(
      success({ size: 3 }),
    );
    expect(readFileSync(file, 'utf8')).toBe('新');

    expect(await ask('external-file:reveal', file)).toEqual(success());
    expect(pages.recording.opened).toEqual([file]);

    // The path stays granted after the file is gone, so the answer speaks of a missing file and
    // not of missing access. A write fails like a read does, and does not create the file anew.
    rmSync(file);
    const gone = failure('文件已被移动、改名或删除');
    expect([await ask('external-file:write', file, '再写'), await ask('external-file:read', file)]).toEqual([
      gone,
      gone,
    ]);
  });

  // A row holds a channel and the arguments that follow the path, which the test puts in front of
  // them.
  it.each<[RequestChannel, ...unknown[]]>([
    ['external-file:read'],
    ['external-file:get-modified-at'],
    ['external-file:render', ''],
    ['external-file:write', ''],
    ['external-file:write-whiteboard', { elements: [], files: {} }],
    ['external-file:stage-draft', { token: 't', baseRevision: '', format: 'markdown', text: '' }],
    ['external-file:clear-draft', 't'],
    ['external-file:reveal'],
  ])('stays closed to %s when only a page names it', async (channel, ...args) => {
    // The file really exists, so the refusal comes from the path never having been opened. Nothing
    // may have been revealed either, which matters for the last row.
    expect(await ask(channel, place('secret.md', 'text'), ...args)).toEqual(failure('无权访问该文件'));
    expect(pages.recording.opened).toEqual([]);
  });
});

it('converts what a page sends, up to 100 MB', async () => {
  expect(await ask('external-file:convert', Uint8Array.of(1), '信.docx')).toMatchObject(
    success({ title: '信.docx' }),
  );
  expect(convertDocument).toHaveBeenLastCalledWith({ buffer: Uint8Array.of(1), name: '信.docx' });
  // With no name sent, the handler passes an empty string, and the mock throws on it. Its message
  // reaches the page unchanged.
  expect(await ask('external-file:convert', new Uint8Array())).toEqual(failure('无法识别文件格式'));
  expect(await ask('external-file:convert', 'text', 'a.docx')).toEqual(failure('文件内容无效'));
  // The limit is enforced by the real converter, so it replaces the mock for a single call.
  convertDocument.mockImplementationOnce(convertDocumentIsolated);
  // 104,857,601 bytes, one more than the limit.
  const large = new Uint8Array(100 * 1024 * 1024 + 1);
  expect(await ask('external-file:convert', large, 'a.pdf')).toEqual(failure('文件过大，最多支持 100 MB'));
});

it('stores the pictures beside a Markdown file, and names those that stay links', async () => {
  mkdirSync(path.join(pages.folder, 'a.assets'));
  place('a.assets/截图(1).png', 'one');
  place('a.assets/b c.png', 'two');
  place('key');
  // A link with a picture's extension that leads to a file without one. It must stay a link and be
  // reported as missing, although something can be read there.
  symlinkSync(path.join(pages.folder, 'key'), path.join(pages.folder, 'key.png'));
  // The lines mix forms that are converted with forms that must survive. Pictures in HTML become
  // Markdown, with `%20` decoded to find the file and the brackets dropped from the alt text. The
  // wrapping div, the anchor and the font tag disappear, while an img inside code or without a
  // source stays as written. The CRLF line ends come out as LF.
  const text = [
    '---',
    'title: 周会',
    'tags: [会议]',
    '---',
    '![图](a.assets/截图(1).png) ![](gone.png) ![](key.png) ![](https://a.example/b.png)',
    '<div align="center"><img src="./a.assets/b%20c.png" alt="[c]" style="zoom:50%;" /></div>',
    '| <img width=9 src=a.assets/截图(1).png> |',
    '<a name="b1"></a>',
    '<font style="color:rgb(1, 2, 3)">字</font> `<img src="a.png">` <img alt="x">',
  ];
  // Matches a link target in the images folder whatever name the stored picture got.
  const stored = String.raw`\(images/\w+\.png\)`;
  expect(
    await ask('external-file:import-markdown', text.join('\r\n'), path.join(pages.folder, 'a.md')),
  ).toEqual(
    success({
      title: '周会',
      tags: ['会议'],
      created: null,
      content: expect.stringMatching(
        new RegExp(
          String.raw`^!\[图\]${stored} !\[\]\(gone\.png\) !\[\]\(key\.png\) !\[\]\(https://a\.example/b\.png\)\n` +
            String.raw`!\[c\]${stored}\n\| !\[\]${stored} \|\n字 .<img src="a\.png">. <img alt="x">$`,
        ),
      ),
      missingImages: ['gone.png', 'key.png'],
      otherFiles: [],
    }),
  );
  // Pictures given by reference become inline ones, and labels match regardless of case, so `[B]`
  // finds `[b]`. The definition of `image1` remains because the ordinary link `[d]` still uses it;
  // those of b and c are dropped.
  const named =
    '![](data:image/svg+xml;utf8,%3Csvg/%3E) ![][image1] ![图][B] ![c] [d][image1]\n\n[image1]: <data:image/png;base64,AA>\n[b]: a.assets/截图(1).png\n[c]: https://a.example/c.png\n';
  expect(await ask('external-file:import-markdown', named, path.join(pages.folder, 'a.md'))).toMatchObject(
    success({
      content: expect.stringMatching(
        new RegExp(
          String.raw`^!\[\]\(images/\w+\.svg\) !\[\]${stored} !\[图\]${stored} !\[c\]\(https://a\.example/c\.png\) \[d\]\[image1\]\n\n\[image1\]: <data:image/png;base64,AA>$`,
        ),
      ),
    }),
  );
  // Front matter with no body after it: the tags are taken out, and the key that has no field of
  // its own stays in the content.
  const more = '---\ntags: [a]\nauthor: 张三\n---';
  expect(await ask('external-file:import-markdown', more, '')).toMatchObject(
    success({ tags: ['a'], content: '---\nauthor: 张三\n---\n\n' }),
  );
});

describe('the types of files', () => {
  it('are chosen by the user, and remembered with all that could be chosen', async () => {
    // The unknown id is dropped, and the answer holds what was really enabled.
    expect(await ask('external-file:set-file-types', ['markdown', 'foo', 'pdf'])).toEqual(
      success(['markdown', 'pdf']),
    );
    expect(await ask('external-file:get-file-types')).toEqual(
      success({ types: FILE_TYPES, enabled: ['markdown', 'pdf'] }),
    );
    // The second row lists all ids, not just the enabled ones; comparing the two tells a type
    // switched off from one that did not exist yet.
    const stored = settings.getMultiple(['openable_file_types', 'openable_file_types_known']);
    expect(stored).toMatchObject({
      openable_file_types: { value: 'markdown,pdf', type: 'string' },
      openable_file_types_known: { value: ALL_IDS.join(','), type: 'string' },
    });
  });

  it('are what the open dialog shows', async () => {
    // Ids may also come as one comma-separated string. Markdown still precedes PDF in the filters
    // below, so the order given here does not count.
    await ask('external-file:set-file-types', 'pdf,markdown');
    // No answer was queued for the dialog, which acts like a cancelled one and yields an empty
    // list.
    expect(await ask('external-file:show-open-dialog')).toEqual(success([]));
    expect(pages.recording.dialogs.shown).toEqual([
      {
        title: '打开文件',
        properties: ['openFile', 'multiSelections'],
        filters: [
          { name: '支持的文件', extensions: ['md', 'markdown', 'mdown', 'mkd', 'pdf'] },
          { name: 'Markdown', extensions: ['md', 'markdown', 'mdown', 'mkd'] },
          { name: 'PDF', extensions: ['pdf'] },
        ],
      },
    ]);
  });
});

it('copies and reads text', async () => {
  expect(await ask('external-file:copy-text', '文字')).toEqual(success(true));
  expect(await ask('external-file:read-clipboard')).toEqual(success('文字'));
  // A call without text writes an empty string, replacing what was copied before.
  await ask('external-file:copy-text');
  expect(await ask('external-file:read-clipboard')).toEqual(success(''));
});

it('shows a note in the main window', async () => {
  expect(await ask('external-file:show-note', 7)).toEqual(failure('主窗口不可用'));
  // Takes the second window, which is why the command is expected below at index 1.
  [, mainWindow] = pages.windows;
  mainWindow.minimize();
  // Minimizing may take effect after the call returns. Without the wait, the later check that the
  // window is restored could pass for nothing.
  await vi.waitUntil(() => mainWindow?.isMinimized());
  expect(await ask('external-file:show-note', 7)).toEqual({ success: true });
  expect([mainWindow.isMinimized(), mainWindow.isVisible()]).toEqual([false, true]);
  expect(pages.pushed('app-menu:command')).toEqual([[1, { command: 'open-note', payload: 7 }]]);
  // The getter still returns the window object, so this covers the check for a destroyed window,
  // unlike the first call, which had none.
  mainWindow.destroy();
  expect(await ask('external-file:show-note', 7)).toEqual(failure('主窗口不可用'));
});
