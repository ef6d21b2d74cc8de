import { createHash } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { MB } from '../../../common/byteSizes';
import { failure } from '../../../common/testAnswers';
import type { SettingValue } from '../../../common/types/system/setting';
import { isAsAttached } from '../../services/attachments/storeAttachment';
import { useTestPages } from '../testPages';
import { registerAttachmentsHandlers } from './attachmentsHandlers';

const CONTENT = Buffer.from('报告的内容');
const SHA1 = createHash('sha1').update(CONTENT).digest('hex');

let maxSize: SettingValue | undefined;
const settingsService = {
  getSetting: async () =>
    maxSize === undefined
      ? ({ success: false, error: '设置不存在' } as const)
      : ({ success: true, data: maxSize } as const),
};
const pages = useTestPages(() => registerAttachmentsHandlers({ settingsService }));
const { ask } = pages;
beforeEach(() => {
  maxSize = undefined;
});

const named = (extension: string) =>
  expect.stringMatching(new RegExp(`^attachments/[\\da-f]{40}${extension.replace('.', '\\.')}$`));
const stored = (relativePath: string, displayName: string) => ({
  success: true,
  data: { relativePath, displayName },
});

function place(name: string, content: string | Uint8Array = '', size?: number): string {
  const file = path.join(pages.folder, name);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, content);
  if (size !== undefined) truncateSync(file, size);
  return file;
}

describe('saving', () => {
  it('gives each a file of its own, as the user may write in it', async () => {
    const answers = await Promise.all([
      ask('attachments:save-from-buffer', CONTENT, '报告.PDF'),
      ask('attachments:save-from-buffer', [...CONTENT], 'copy.pdf'),
      ask('attachments:save-from-path', place('outside/原件.pdf', CONTENT)),
      ask('attachments:save-from-path', place('outside/b.pdf', CONTENT), '改名.pdf'),
    ]);
    const names = ['报告.PDF', 'copy.pdf', '原件.pdf', '改名.pdf'];
    expect(answers).toEqual(names.map((name) => stored(named('.pdf'), name)));
    const files = readdirSync(path.join(pages.folder, 'attachments'));
    expect(files).toHaveLength(4);
    for (const name of files) {
      const file = path.join(pages.folder, 'attachments', name);
      expect([readFileSync(file), await isAsAttached(file)]).toEqual([CONTENT, true]);
    }
  });

  it('copies a document as it is by now', async () => {
    const edited = place(`attachments/${SHA1}.docx`, '本周周报');
    const answer = await ask('attachments:copy', `attachments/${SHA1}.docx`);
    expect(answer).toEqual({ success: true, data: named('.docx') });
    const files = readdirSync(path.join(pages.folder, 'attachments'));
    expect(files.map((name) => readFileSync(path.join(pages.folder, 'attachments', name), 'utf8'))).toEqual([
      '本周周报',
      '本周周报',
    ]);
    expect(await isAsAttached(edited)).toBe(false);
    expect(await ask('attachments:copy', 'attachments/../secret.key')).toEqual(failure('非法的附件文件名'));
  });

  it.each([
    ['C:\\docs\\a?b.txt', 'a_b.txt', '.txt'],
    ['../folder/说明', '说明', ''],
    ['folder/', 'file', ''],
    [`${'长'.repeat(200)}.Docx`, `${'长'.repeat(115)}.Docx`, '.docx'],
    [`${'a'.repeat(119)}😀`, 'a'.repeat(119), ''],
    // No link could hold such an extension.
    ['会议记录 v1.2 (最终版)', '会议记录 v1.2 (最终版)', ''],
  ])('%s is shown as %s', async (name, displayName, extension) => {
    const answer = stored(named(extension), displayName);
    expect(await ask('attachments:save-from-buffer', CONTENT, name)).toEqual(answer);
  });

  it.each([
    [1, MB, undefined],
    [1, MB + 1, '文件大小 1.0 MB 超过限制 1 MB'],
    [undefined, 60 * MB, '文件大小 60.0 MB 超过限制 50 MB'],
    ['many', 60 * MB, '文件大小 60.0 MB 超过限制 50 MB'],
    [0, 51 * MB, undefined],
    [-1, 51 * MB, undefined],
  ])('under the limit %s MB: %i bytes', async (limit, size, error) => {
    maxSize = limit;
    const file = place('outside/large.bin', '', size);
    const answer = error ? failure(error) : expect.objectContaining({ success: true });
    expect(await ask('attachments:save-from-path', file)).toEqual(answer);
  });

  it('measures what pages send, too', async () => {
    maxSize = 1;
    const answer = await ask('attachments:save-from-buffer', new Uint8Array(2 * MB), 'a.bin');
    expect(answer).toEqual(failure('文件大小 2.0 MB 超过限制 1 MB'));
  });

  it.runIf(process.platform === 'linux')('leaves nothing of a file that can not be read', async () => {
    const answer = await ask('attachments:save-from-path', '/proc/self/mem');
    expect(answer).toEqual(failure(expect.stringContaining('EIO')));
    expect(readdirSync(path.join(pages.folder, 'attachments'))).toEqual([]);
  });

  it.each<[RequestChannel, unknown[], string]>([
    ['attachments:save-from-path', ['/nowhere/a.pdf'], '源文件不存在'],
    ['attachments:save-from-path', ['/'], '源不是文件'],
    ['attachments:save-from-path', [undefined], 'sourcePath 必须是字符串'],
    ['attachments:save-from-buffer', [CONTENT, ' '], 'fileName 不能为空'],
    ['attachments:save-from-buffer', ['text', 'a.txt'], '文件内容无效'],
  ])('%s refuses %j', async (channel, args, error) => {
    expect(await ask(channel, ...args)).toEqual(failure(error));
    expect(console.error).toHaveBeenCalledWith('保存附件失败:', expect.any(Error));
  });
});

describe('opening', () => {
  it.each(['attachments/a.pdf', 'app://audio/r.webm', 'images/x.png'])('%s', async (reference) => {
    const file = place(reference.replace('app://', ''));
    expect(await ask('attachments:open', reference)).toEqual({ success: true });
    expect(pages.recording.opened).toEqual([file]);
  });

  it('only shows a program', async () => {
    const open = vi.spyOn(pages.recording.shell.system, 'openPath');
    place('attachments/a.desktop');
    expect(await ask('attachments:open', 'attachments/a.desktop')).toEqual(
      failure(expect.stringContaining('已在文件夹中显示')),
    );
    expect(open).not.toHaveBeenCalled();
  });

  it('answers what the system says', async () => {
    place('attachments/a.xyz');
    vi.spyOn(pages.recording.shell.system, 'openPath').mockResolvedValue('没有可打开它的程序');
    expect(await ask('attachments:open', 'attachments/a.xyz')).toEqual(failure('没有可打开它的程序'));
    expect(console.error).toHaveBeenCalledWith('打开附件失败:', expect.any(Error));
  });

  it.each([
    ['attachments/../x', '非法的附件文件名'],
    ['attachments/', '非法的附件文件名'],
    ['images/whiteboard/x.png', '非法的附件文件名'],
    ['audio/a\\b', '非法的附件文件名'],
    ['notes/x', '非法的附件路径'],
    ['APP://attachments/x.pdf', '非法的附件路径'],
    ['attachments/gone.pdf', '附件不存在'],
    ['', 'refPath 不能为空'],
  ])('refuses %j', async (reference, error) => {
    expect(await ask('attachments:open', reference)).toEqual(failure(error));
    expect(pages.recording.opened).toEqual([]);
  });
});

describe('reading as a data URL', () => {
  it.each([
    ['attachments/a.JPG', 'image/jpeg'],
    ['app://images/a.png', 'image/png'],
    ['./images/a.webp', 'image/webp'],
    ['/attachments/a.bmp', 'image/bmp'],
  ])('%s', async (reference, type) => {
    place(reference.replace('app://', ''), 'picture');
    const data = `data:${type};base64,${btoa('picture')}`;
    expect(await ask('attachments:read-as-data-url', reference)).toEqual({ success: true, data });
  });

  it.each([
    ['attachments/a.pdf', 7 * MB, '图片过大（>6MB）'],
    ['attachments/a.pdf', MB, '非图片类型'],
    ['images/a.svg', 10, '非图片类型'],
    ['audio/a.png', 10, '非法的附件路径'],
    ['images/../a.png', 10, '非法的附件文件名'],
  ])('refuses %s of %i bytes', async (reference, size, error) => {
    place(reference, '', size);
    expect(await ask('attachments:read-as-data-url', reference)).toEqual(failure(error));
    expect(console.error).not.toHaveBeenCalled();
  });

  it('refuses a missing file', async () => {
    expect(await ask('attachments:read-as-data-url', 'images/gone.png')).toEqual(failure('附件不存在'));
  });
});
